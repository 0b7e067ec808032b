export { ElementHost } from './ElementHost'
export { LastingSurface, Visual, VisualLayer } from './VisualLayer'
