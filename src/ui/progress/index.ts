export { ControllerAttachedScrollbar } from './ControllerAttachedScrollbar'
