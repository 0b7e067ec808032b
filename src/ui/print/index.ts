export { print } from './print'
