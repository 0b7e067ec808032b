export { VideoPlayerUI } from './VideoPlayerUI'
