export { AnimatedTapWidget } from './AnimatedTapWidget'
export { AudioAnimationWidget, type UIVoicePlayState } from './AudioAnimationWidget'
export { CustomInkWell } from './CustomInkWell'
export { FavoriteIcon } from './FavoriteIcon'
