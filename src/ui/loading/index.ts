export { GradientProgressIndicator } from './GradientProgressIndicator'
export { Loading } from './Loading'
export { LoadingDialog } from './LoadingDialog'
export { Spinner } from './Spinner'
