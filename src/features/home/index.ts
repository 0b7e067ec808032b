export { HomePage } from './HomePage'
export { NotBuiltPage } from './NotBuiltPage'
