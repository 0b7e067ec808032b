export { Visual, VisualLayer } from './VisualLayer'
