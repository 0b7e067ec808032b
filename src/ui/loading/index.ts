export { GradientProgressIndicator } from './GradientProgressIndicator'
export { Loading } from './Loading'
export { Spinner } from './Spinner'
