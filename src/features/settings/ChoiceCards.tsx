import { useIsMounted, useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { Mark } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import styles from './ChoiceCards.module.css'

export interface Choice<Value> {
  readonly value: Value
  /** A short name before the title. */
  readonly code?: string
  readonly title: TextKey
  readonly description: TextKey
}

interface ChoiceCardsProps<Value extends string> {
  title: string
  choices: readonly Choice<Value>[]
  current: string | null | undefined
  /** False when the choice couldn't be kept. */
  onChoose: (value: Value) => Promise<boolean>
}

/** A page with a single choice that is kept in the learner's account at once. */
export function ChoiceCards<Value extends string>({ title, choices, current, onChoose }: ChoiceCardsProps<Value>) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const isOpen = useIsMounted()
  const choose = async (value: Value) => {
    if (!(await onChoose(value)) && isOpen.current) showToast(sprintf('Save failed'))
  }
  return (
    <BasePage title={title} leading={<BackIconPanel />}>
      <div className={styles.cards}>
        {choices.map(({ value, code, title, description }) => (
          <button
            key={value}
            type="button"
            className={`${CommonStyle.pressable} ${styles.card}`}
            aria-pressed={value === current}
            onClick={() => void choose(value)}
          >
            <span>
              <b>{code ? `${code} · ${sprintf(title)}` : sprintf(title)}</b>
              <small>{sprintf(description)}</small>
            </span>
            {value === current && <Mark shape="check" />}
          </button>
        ))}
      </div>
    </BasePage>
  )
}
