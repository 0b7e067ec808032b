import { type ReactNode, useCallback } from 'react'
import { useService } from '#/base/react'
import { settings } from '#/base/settings'
import { handleUrlNavigation } from '#/base/text/handleUrlNavigation'
import { AiCoachLink } from '#/model/chat/AiCoachLink'
import { normalizeLineBreaksToParagraphs } from '#/model/chat/prepareTextForRendering'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import CommonStyle from '#/ui/controls/common.module.css'
import { type DrawLink, Markdown } from '#/ui/markdown'
import { Navigator } from '#/ui/navigator'
import { LinkLauncher } from '#/ui/toast'
import { useWordInfoDialog } from '#/views/words/WordInfoDialog'
import styles from './CoachMarkdown.module.css'
import { CoachSentence } from './CoachSentence'

const ownLink = new RegExp(`^(?:https?:|${settings.TAVRINO_LINK_SCHEME}:)//|^/(?!/)`, 'i')
const systemLink = /^(?:mailto|tel):/i

interface CoachMarkdownProps {
  text: string
  /** Whether sentences and words in it come as cards and chips. */
  isCoach: boolean
}

/** The text of a message. Links lead to pages, letters and calls; all others are only words. */
export function CoachMarkdown({ text, isCoach }: CoachMarkdownProps) {
  const drawLink = useCallback<DrawLink>(
    (address, label) => {
      const link = isCoach ? AiCoachLink.tryParse(address) : undefined
      if (link?.scheme === 'sentence')
        return (
          <CoachSentence label={textOf(label) || link.value} sentence={link.value} translation={link.translation} />
        )
      if (link?.scheme === 'dict.word') return <DictWordChip label={textOf(label) || link.value} word={link.value} />
      if (!ownLink.test(address) && !systemLink.test(address)) return label
      return <TextLink address={address}>{label}</TextLink>
    },
    [isCoach],
  )
  return (
    <Markdown
      text={isCoach ? normalizeLineBreaksToParagraphs(text) : text}
      drawLink={drawLink}
      className={styles.text}
    />
  )
}

/** Labels are plain words, whatever marks a model puts around them. */
const textOf = (label: ReactNode): string =>
  Array.isArray(label) ? label.filter((one) => typeof one === 'string').join('') : ''

function DictWordChip({ label, word }: { label: string; word: string }) {
  const showWordInfoDialog = useWordInfoDialog()
  return (
    <button
      type="button"
      lang="en"
      className={`${CommonStyle.touchTarget} ${styles.word}`}
      onClick={() => void showWordInfoDialog(word)}
    >
      {label}
    </button>
  )
}

function TextLink({ address, children }: { address: string; children: ReactNode }) {
  const navigator = useService(Navigator)
  const { handleDeepLink } = useService(DeepLinkService)
  const { cLaunchUrl } = useService(LinkLauncher)
  const open = () => {
    if (systemLink.test(address)) cLaunchUrl(address)
    else handleUrlNavigation(address, { navigateTo: (route) => navigator.navigateTo(route), handleDeepLink })
  }
  return (
    <button type="button" className={styles.link} onClick={open}>
      {children}
    </button>
  )
}
