/*
 * Shows the basic controls side by side in their variants and states. `specimens` maps a caption
 * to a component, and the plain lists above it feed the entries that repeat one pattern. Entries
 * for controlled inputs hold their value in `useState`, so each has to be mounted as a component:
 * called as a bare function, its hooks would belong to the caller.
 */
import { useState } from 'react'
import { Icon } from '#/ui/icon'
import { Button } from './Button'
import CommonStyle from './common.module.css'
import { IconButton } from './IconButton'
import { Mark } from './Mark'
import { Slider } from './Slider'
import { Switch } from './Switch'
import styles from './specimens.module.css'
import { TextField } from './TextField'
import { UserAvatar } from './UserAvatar'

/**
 * The keys serve as the sample text, so each line is written in the style it names.
 */
const textStyles = {
  titleTextStyle: CommonStyle.titleTextStyle,
  homeAppBarTitleTextStyle: CommonStyle.homeAppBarTitleTextStyle,
  dialogTitleTextStyle: CommonStyle.dialogTitleTextStyle,
  appBarTitleTextStyle: CommonStyle.appBarTitleTextStyle,
  messageTextStyle: CommonStyle.messageTextStyle,
  infoTextStyle: CommonStyle.infoTextStyle,
}
/**
 * `as const` keeps the literal names instead of widening them to `string`, so that each can be
 * checked against the `variant` property.
 */
const variants = ['elevated', 'positive', 'destructive', 'outlined', 'text'] as const

export const specimens = {
  'Text styles': () => (
    <div>
      {Object.entries(textStyles).map(([name, className]) => (
        <p key={name} className={className}>
          {name}
        </p>
      ))}
    </div>
  ),

  Button: () => (
    <div className={styles.column}>
      <div className={styles.row}>
        <Button begins>{'begins'}</Button>
        <Button begins disabled>
          {'begins'}
        </Button>
      </div>
      {variants.map((variant) => (
        <div key={variant} className={styles.row}>
          <Button variant={variant}>{variant}</Button>
          <Button variant={variant} disabled>
            {variant}
          </Button>
        </div>
      ))}
    </div>
  ),

  'IconButton and Mark': () => (
    <div className={styles.row}>
      <IconButton label="Search">
        <Icon name="search" />
      </IconButton>
      <IconButton label="Search" disabled>
        <Icon name="search" />
      </IconButton>
      <Mark shape="check" />
      <Mark shape="close" />
    </div>
  ),

  // The outline's size has two rules: below 44 it is half the avatar, so 30 gives 15, and from 44
  // on it is 22 less, so the default 44 gives 22 and 90 gives 68. The last one shows the outline
  // too until its picture has loaded.
  UserAvatar: () => (
    <div className={styles.row}>
      <UserAvatar size={30} />
      <UserAvatar />
      <UserAvatar size={90} />
      <UserAvatar size={90} userAvatarUrl="/assets/images/img_logo.webp" />
    </div>
  ),

  // The first two share one state and always show opposite positions. Turning "Off" on reports
  // true, which sets `isOn` to false and so turns "On" off.
  Switch: () => {
    const [isOn, setOn] = useState(true)
    return (
      <div className={styles.row}>
        <Switch aria-label="On" checked={isOn} onChange={setOn} />
        <Switch aria-label="Off" checked={!isOn} onChange={(isOff) => setOn(!isOff)} />
        <Switch aria-label="Disabled" disabled checked onChange={setOn} />
      </div>
    )
  },

  // With 10 divisions over 0 to 100 the input itself counts from 0 to 10: the value 40 stands at
  // step 4, and step 5 reports 5 × 100 / 10 = 50.
  Slider: () => {
    const [value, setValue] = useState(40)
    return <Slider label="Volume" valueText={`${value} %`} value={value} max={100} divisions={10} onChange={setValue} />
  },

  // All three fields share one text, so typing in one fills the others, and the cross empties them
  // together. The error is a constant and stays whatever is typed.
  TextField: () => {
    const [text, setText] = useState('')
    return (
      <div className={styles.column}>
        <TextField hintText="Email" value={text} onChange={setText} />
        <TextField hintText="Code" value={text} onChange={setText} errorText="The code has expired" />
        <TextField
          hintText="Password"
          type="password"
          value={text}
          onChange={setText}
          suffixIcon={
            <IconButton label="Clear" onClick={() => setText('')}>
              <Mark shape="close" size={18} />
            </IconButton>
          }
        />
      </div>
    )
  },
}
