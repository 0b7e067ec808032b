import { type ReactNode, useState } from 'react'
import { useBusy, useLatest, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { TextHelp } from '#/model/articles/TextHelp'
import { findChanges, followText, type TextChange, takeBack } from '#/model/articles/textChanges'
import { Button } from '#/ui/controls'
import { Toasts } from '#/ui/toast'
import styles from './TextHelpPanel.module.css'

const hasChinese = (text: string) => /\p{Script=Han}/u.test(text)

interface Help {
  readonly old: string
  readonly better: string
  /** Not of a text that was translated: all of it is new. */
  readonly changes?: readonly TextChange[]
}

/**
 * Puts a better text in the place of the learner's, and says where it differs: each change can be taken back, or all.
 *
 * @param props.children stand beside the buttons.
 */
export function TextHelpPanel(props: { text: string; onChange: (text: string) => void; children: ReactNode }) {
  const { text, onChange, children } = props
  const sprintf = useSprintf()
  const help = useService(TextHelp)
  const { showToast } = useService(Toasts)
  const latest = useLatest(text)
  const [isWorking, whileWorking] = useBusy()
  const [given, setGiven] = useState<Help>()
  const changes = given ? followText(given.changes ?? [], given.better, text) : []
  const isTranslated = given?.changes === undefined
  const limits = sprintf('Only some kinds of mistakes are found. Others may still be there.')

  const improve = async () => {
    const isChinese = hasChinese(text)
    const answer = await whileWorking(isChinese ? help.getTranslatedText(text) : help.getImprovedText(text))
    if (!answer.ok) return showToast(answer.error.message || sprintf('Operation failed, please try again'))
    const better = answer.value
    if (latest.current !== text) return // what was written meanwhile isn't in the answer
    if (better === text) return showToast(`${sprintf('No mistakes were found.')} ${limits}`)
    // What was corrected before can still be taken back.
    const all = [...followText(changes, text, better), ...findChanges(text, better)]
    setGiven({ old: text, better, changes: isChinese ? undefined : all.sort((one, other) => one.start - other.start) })
    onChange(better)
  }
  const takeOneBack = (change: TextChange) => {
    const next = takeBack(text, change)
    const others = changes.filter((other) => other !== change)
    if (given) setGiven({ ...given, better: next, changes: followText(others, text, next) })
    onChange(next)
  }
  /** What the learner has written since stays. */
  const takeAllBack = () => {
    if (given) onChange(isTranslated ? given.old : changes.toReversed().reduce(takeBack, text))
    setGiven(undefined)
  }
  return (
    <>
      <div className={styles.below}>
        <div>
          {text !== given?.better && (
            <Button variant="text" disabled={text.trim() === ''} isBusy={isWorking} onClick={() => void improve()}>
              {sprintf(hasChinese(text) ? 'Translate into English' : 'Correct mistakes')}
            </Button>
          )}
          {given && (isTranslated || changes.length > 1) && (
            <Button variant="text" onClick={takeAllBack}>
              {sprintf(isTranslated ? 'Undo' : 'Undo all')}
            </Button>
          )}
        </div>
        {children}
      </div>
      {changes.length > 0 && (
        <div>
          <p className={styles.notice}>{limits}</p>
          <ul className={styles.changes}>
            {changes.map((change) => (
              <ChangeRow key={change.start} text={text} change={change} onUndo={() => takeOneBack(change)} />
            ))}
          </ul>
        </div>
      )}
    </>
  )
}

function ChangeRow({ text, change, onUndo }: { text: string; change: TextChange; onUndo: () => void }) {
  const sprintf = useSprintf()
  // What is only added, or left out, shows between its neighbours: "I am agree" becomes "I agree".
  const [before = ''] = /\S*\s*$/.exec(text.slice(0, change.start)) ?? []
  const isPlain = change.wrong.trim() && change.right.trim()
  const [after = ''] = isPlain ? [] : (/^\s*\S+/.exec(text.slice(change.start + change.right.length)) ?? [])
  const [wrong, right] = [change.wrong, change.right].map((words) => (before + words + after).trim())
  return (
    <li className={styles.change}>
      <span lang="en" dir="ltr">
        <del className={styles.wrong}>{wrong}</del> <ins className={styles.right}>{right}</ins>
      </span>
      <Button variant="text" aria-label={`${sprintf('Undo')}: ${right}`} onClick={onUndo}>
        {sprintf('Undo')}
      </Button>
    </li>
  )
}
