export { LastingSurface, Visual, VisualLayer } from './VisualLayer'
