export { Button } from './Button'
export { IconButton } from './IconButton'
export { Switch } from './Switch'
export { TextField } from './TextField'
