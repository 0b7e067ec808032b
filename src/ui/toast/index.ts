export { LinkLauncher } from './LinkLauncher'
export { TextCopier } from './TextCopier'
export { ToastHost } from './ToastHost'
export { type ToastPosition, Toasts } from './Toasts'
