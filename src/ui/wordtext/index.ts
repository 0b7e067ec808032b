export { InteractivePlusText } from './InteractivePlusText'
export { InteractiveWordText } from './InteractiveWordText'
