import { useState } from 'react'
import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { AppLocalizations, type TextKey } from '#/i18n/AppLocalizations'
import { ArticleRepository } from '#/model/articles/ArticleRepository'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { ShareRepository } from '#/model/share/ShareRepository'
import { TextField } from '#/ui/controls'
import { Dialogs } from '#/ui/dialog'
import { Loading } from '#/ui/loading'
import { Toasts } from '#/ui/toast'
import styles from './openShared.module.css'

export interface SharedLink {
  readonly kind: 'articleShare' | 'albumShare'
  readonly id: string
}

const longestPassword = 4
/** The share wants a password, or another one. */
const needsPassword = 403

/** One dialog goes before the next one comes. */
const closingMs = 300

const failureTexts: Readonly<Record<number, TextKey>> = {
  [needsPassword]: 'Incorrect password',
  410: 'This link no longer works',
  429: 'Too many tries. Please try again in 15 minutes.',
}

/**
 * Finds what somebody shares, and asks for the password if there is one. Answers with the address of its page; the learner
 * has been told why when there is none.
 */
export async function findShared(services: Services, link: SharedLink, password?: string): Promise<string | undefined> {
  const { get } = services
  const { sprintf } = get(AppLocalizations).state
  const { showToast } = get(Toasts)
  const isAlbum = link.kind === 'albumShare'
  const text = sprintf(isAlbum ? 'The learning library is loading' : 'The article is loading')
  const finding = (isAlbum ? findAlbum : findArticle)(services, link.id, password)
  const answer = await get(Loading).during(finding, text, { isClosedBySwipe: true })
  if (typeof answer === 'string') return answer
  if (answer.code === needsPassword && password === undefined) {
    await get(Clock).wait(closingMs)
    const given = await askForPassword(services)
    return given === undefined ? undefined : findShared(services, link, given)
  }
  if (answer.kind === 'unreached') {
    await get(Clock).wait(closingMs)
    return (await offerRetry(services)) ? findShared(services, link, password) : undefined
  }
  const lostText = isAlbum ? 'Learning library not found' : 'Article not found'
  showToast(sprintf(failureTexts[answer.code] ?? lostText))
  return undefined
}

type Found = Promise<string | { readonly kind: string; readonly code: number }>

const notFound = { kind: 'refused', code: 404 } as const

async function findArticle({ get }: Services, id: string, password?: string): Found {
  const share = await get(ShareRepository).getShareInfo('article', id, password)
  if (!share.ok) return share.error
  const { learnId } = share.value
  if (!learnId) return notFound
  const article = await get(ArticleRepository).getStudyArticleById(learnId, { showError: false })
  return article.ok ? `/article?id=${encodeURIComponent(learnId)}` : article.error
}

async function findAlbum({ get }: Services, id: string, password?: string): Found {
  const share = await get(ShareRepository).getShareInfo('album', id, password)
  if (!share.ok) return share.error
  const { albumId } = share.value
  if (!albumId) return notFound
  const album = await get(AlbumProvider).refreshAlbumInfo(albumId)
  return album.ok ? `/album?autoCollect=true&id=${encodeURIComponent(albumId)}` : album.error
}

/** In a tunnel, the link itself may be far away in some chat. */
function offerRetry({ get }: Services): Promise<boolean> {
  const { sprintf } = get(AppLocalizations).state
  return get(Dialogs).showNoticeDialog({
    message: sprintf('Check your connection and try again.'),
    positiveText: sprintf('Retry'),
    negativeText: sprintf('Cancel'),
  })
}

async function askForPassword({ get }: Services): Promise<string | undefined> {
  const { sprintf } = get(AppLocalizations).state
  let password = ''
  const isConfirmed = await get(Dialogs).showNoticeDialog({
    title: sprintf('Enter Password'),
    message: (
      <PasswordField hintText={sprintf('Please enter the share password')} onChange={(text) => (password = text)} />
    ),
    positiveText: sprintf('Confirm'),
    negativeText: sprintf('Cancel'),
    needsAnswer: true,
  })
  return isConfirmed ? password : undefined
}

/** Whoever shares something tells the password, so it is no secret of the learner's. */
function PasswordField({ hintText, onChange }: { hintText: string; onChange: (text: string) => void }) {
  const [text, setText] = useState('')
  return (
    <TextField
      value={text}
      hintText={hintText}
      maxLength={longestPassword}
      autoComplete="off"
      autoCapitalize="characters"
      autoFocus
      suffixIcon={<span className={styles.count}>{`${text.length}/${longestPassword}`}</span>}
      onChange={(text) => {
        setText(text)
        onChange(text)
      }}
    />
  )
}
