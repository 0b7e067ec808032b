import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { html, raw } from 'hono/html'
import type { AppLocalizations } from '#/i18n/AppLocalizations'
import { isRTL } from '#/i18n/languages'
import { formatArticleDuration } from '#/model/articles/formatArticleDuration'
import { root } from '../settings'
import type { Preview } from './previews'

const appName = 'Tavrino Pro'
const longestDescription = 200

/** The colours and measures of the app, so that the page is one of its own. */
const styles = ['src/ui/theme/palette.css', 'src/ui/theme/measures.css', 'backend/share/page.css']
  .map((file) => readFileSync(join(root, file), 'utf8'))
  .join('\n')
  .replace(/\/\*.*?\*\//gs, '')

/** What an address leads to: something to see, something behind a password, or nothing any more. */
export type SharedContent = Preview | 'locked' | 'gone'

interface Page {
  readonly content: SharedContent
  /** The page's own address. */
  readonly link: string
  /** Of a picture for all who show the link. */
  readonly picture: string
  /** Where the app opens what is shared. */
  readonly appLink: string
  /** Where the app lies. */
  readonly appOrigin: string
  readonly texts: AppLocalizations['state']
}

/** What whoever has the link sees without the app, and what chats and search engines tell of it. */
export function sharePage({ content, link, picture, appLink, appOrigin, texts }: Page) {
  const { localeCode, sprintf } = texts
  const isShown = typeof content === 'object'
  const title = isShown
    ? content.title
    : sprintf(content === 'locked' ? 'This needs a password' : 'This link no longer works')
  const note = isShown
    ? content.description
    : sprintf(
        content === 'locked'
          ? 'Whoever sent you the link can tell you the password.'
          : 'It was deleted, or its author no longer shares it.',
      )
  const summary = (note || (isShown && content.lines.map(({ text }) => text).join(' ')) || '').slice(
    0,
    longestDescription,
  )
  const button =
    content === 'gone' ? sprintf('Open %s', appName) : sprintf(isShown ? 'Start learning' : 'Enter Password')
  return html`<!doctype html>
<html lang="${localeCode.replace('_', '-')}" dir="${isRTL(localeCode) ? 'rtl' : 'ltr'}">
  <head>
    <meta charset="utf-8" />
    <title>${title} · ${appName}</title>
    <meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover" />
    <meta name="text-scale" content="scale" />
    <meta name="robots" content="noindex" />
    <meta name="description" content="${summary}" />
    <meta property="og:site_name" content="${appName}" />
    <meta property="og:type" content="article" />
    <meta property="og:url" content="${link}" />
    <meta property="og:title" content="${title}" />
    <meta property="og:description" content="${summary}" />
    <meta property="og:image" content="${picture}" />
    <meta name="twitter:card" content="summary_large_image" />
    <link rel="icon" href="${appOrigin}/icons/favicon.svg" type="image/svg+xml" />
    <style>${raw(styles)}</style>
  </head>
  <body>
    <header><img src="${appOrigin}/icons/favicon.svg" alt="" />${appName}</header>
    <main>
      <img class="picture" src="${picture}" alt="" />
      <div class="text">
        <h1 dir="auto">${title}</h1>
        ${isShown && describeFacts(content, texts)}
        ${note && html`<p class="note" dir="auto">${note}</p>`}
        ${isShown && describeLines(content, localeCode)}
      </div>
    </main>
    <footer>
      <a href="${appLink}">${button}</a>
      <p>${sprintf('Opens in your browser. There is nothing to install.')}</p>
    </footer>
  </body>
</html>`
}

function describeFacts({ level, duration, kind, count }: Preview, { sprintf }: AppLocalizations['state']) {
  const facts = kind === 'album' ? [sprintf('%s articles', count)] : [formatArticleDuration(duration)].filter(Boolean)
  return html`<p class="facts">
    ${level && html`<b>${level}</b>`}
    ${facts.map((fact) => html`<span>${fact}</span>`)}
  </p>`
}

function describeLines({ kind, lines, count }: Preview, localeCode: string) {
  if (lines.length === 0) return ''
  const hasMore = count > lines.length ? 'more' : ''
  const hasTranslations = localeCode.startsWith('zh')
  return html`<ul class="${kind} ${hasMore}">
    ${lines.map(
      ({ text, translation }) => html`<li>
        <span dir="auto">${text}</span>
        ${hasTranslations && translation && html`<span lang="zh">${translation}</span>`}
      </li>`,
    )}
  </ul>`
}
