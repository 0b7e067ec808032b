export { ViewPicture } from './ViewPicture'
