export { type Photo, showPhoto } from './PhotoViewer'
