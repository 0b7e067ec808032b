/*
 * Offers the player and typing practice for the words it is given, with room for more buttons
 * after them. It keeps no state and changes no words; both buttons pass the list on to the page
 * they open.
 */
import type { ReactNode } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import CommonStyle from '#/ui/controls/common.module.css'
import { AssetIcon, Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import styles from './WordActions.module.css'

interface WordActionsProps {
  /**
   * Both pages receive exactly this array, in this order. The bar does not check for an empty one,
   * so the caller decides when to show it.
   */
  words: readonly GlossaryWord[]
  /** Further buttons, at the end. */
  children?: ReactNode
}

/** What the learner can do with the words in sight: the bar that floats over their list. */
export function WordActions({ words, children }: WordActionsProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  // The words travel as navigation arguments beside the address, which stays the same whichever
  // list is practised.
  return (
    <div className={styles.bar}>
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.action}`}
        onClick={() => void navigator.navigateTo('/glossary/player', { arguments: { words } })}
      >
        <AssetIcon name="ic_glossary_player_color" size={24} />
        {sprintf('Play')}
      </button>
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.action}`}
        onClick={() => void navigator.navigateTo('/glossary/typing', { arguments: { words } })}
      >
        <Icon name="chat_input_keyboard" size={24} />
        {sprintf('Typing')}
      </button>
      {children}
    </div>
  )
}
