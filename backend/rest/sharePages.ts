import { type Context, Hono } from 'hono'
import type { Env } from '../answers'
import { settings } from '../settings'
import { drawPicture } from '../share/drawPicture'
import { lockedPicture, lostPicture, previewOf } from '../share/previews'
import type { SharedKind } from '../share/Shares'
import { appOriginOf, findShare, linkOf } from '../share/shareOf'
import { type SharedContent, sharePage } from '../share/sharePage'
import { textsOf } from '../share/textsOf'

async function readContent(c: Context<Env>, kind: SharedKind, id: string): Promise<SharedContent> {
  const share = await findShare(c, kind, id)
  const preview = share && !c.var.shares.isExpired(share) ? await previewOf(c, share) : undefined
  return !share || !preview ? 'gone' : share.password === null ? preview : 'locked'
}

/** An address, or what is to be drawn. */
const pictureOf = (content: SharedContent) =>
  content === 'gone' ? lostPicture : content === 'locked' ? lockedPicture : content.picture

/** Where the app opens what is shared; with what else the address tells of the way by which somebody came. */
function appLinkOf(c: Context<Env>, kind: SharedKind, id: string): string {
  const params = new URLSearchParams({
    utm_source: 'share',
    utm_medium: kind,
    utm_content: id,
    ...c.req.query(),
    shareid: id,
  })
  return `${appOriginOf(c)}/?${new URLSearchParams({ link: `${settings.TAVRINO_LINK_SCHEME}://${kind}?${params}` })}`
}

const pages = (kind: SharedKind) =>
  new Hono<Env>()
    .get('/:id{[a-z0-9-]{12,}}', async (c) => {
      const { id } = c.req.param()
      const content = await readContent(c, kind, id)
      const link = linkOf(c, { kind, id })
      const picture = pictureOf(content)
      const page = sharePage({
        content,
        link,
        // Another one gets another address, since browsers and chats keep what they have seen.
        picture: typeof picture === 'string' ? picture : `${link}/picture.png?${picture.picture}`,
        appLink: content === 'gone' ? appOriginOf(c) : appLinkOf(c, kind, id),
        appOrigin: appOriginOf(c),
        texts: await textsOf(c.req.header('accept-language')),
      })
      c.header('cache-control', 'no-cache')
      c.header('vary', 'accept-language')
      c.header('content-security-policy', "default-src 'none'; style-src 'unsafe-inline'; img-src *")
      return c.html(page, content === 'gone' ? 404 : 200)
    })
    .get('/:id{[a-z0-9-]{12,}}/picture.png', async (c) => {
      const picture = pictureOf(await readContent(c, kind, c.req.param('id')))
      if (typeof picture === 'string') return c.notFound()
      return c.body(await drawPicture(picture), 200, { 'content-type': 'image/png', 'cache-control': 'max-age=3600' })
    })

/** What is shared, for any browser. Whoever has the app finds it there at the same address. */
export const sharePages = new Hono<Env>().route('/share', pages('article')).route('/album/share', pages('album'))
