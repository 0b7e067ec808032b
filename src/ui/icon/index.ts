export { Arrow } from './Arrow'
export { AssetIcon } from './AssetIcon'
export { type AssetIconName, assetIconNames } from './assetIconNames'
export { EyeIcon } from './EyeIcon'
export { Icon } from './Icon'
export {
  glyphs,
  headphonesGlyph,
  type IconFamily,
  IconFontRegistry,
  type IconGlyph,
  type IconName,
} from './IconFontRegistry'
export { LineIcon } from './LineIcon'
export { signs } from './signs'
