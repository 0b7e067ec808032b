import { useState } from 'react'
import { Button } from '#/ui/controls'
import styles from '#/ui/controls/specimens.module.css'
import { AnimatedTapWidget } from './AnimatedTapWidget'
import { AudioAnimationWidget, type UIVoicePlayState } from './AudioAnimationWidget'
import { CustomInkWell } from './CustomInkWell'
import { FavoriteIcon } from './FavoriteIcon'

const states: UIVoicePlayState[] = ['prepared', 'loading', 'playing']

function Voice() {
  const [turn, setTurn] = useState(0)
  const next = () => setTurn(turn + 1)
  const state = states[turn % 3] ?? 'prepared'
  return (
    <div className={styles.row}>
      <AudioAnimationWidget state={state} onTap={next} />
      <AudioAnimationWidget
        state={state}
        onTap={next}
        size={18}
        text=" Pronunciation"
        bgColor="var(--background-panel-button)"
      />
      <AudioAnimationWidget state={state} onTap={next} trailingWidget={<bdi>{'/ˈæp.əl/'}</bdi>} />
    </div>
  )
}

function Favorite() {
  const [isFavorite, setFavorite] = useState(false)
  const [trigger, setTrigger] = useState(0)
  return (
    <FavoriteIcon
      isFavorite={isFavorite}
      animationTrigger={trigger}
      onAnimationStart={() => setFavorite(!isFavorite)}
      onTap={() => setTrigger(trigger + 1)}
      padding={12}
    />
  )
}

/** Every component of this folder in its states, for the page that shows them all to contributors. */
export const specimens = {
  'Pronunciation button': () => <Voice />,
  'Favourite heart': () => <Favorite />,
  'Shrinking button': () => (
    <AnimatedTapWidget>
      <Button>{'Mark as known'}</Button>
    </AnimatedTapWidget>
  ),
  'Touchable area with a ripple': () => <CustomInkWell onTap={() => {}}>{'English'}</CustomInkWell>,
}
