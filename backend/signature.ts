import { createHash } from 'node:crypto'
import type { MiddlewareHandler } from 'hono'
import { signedHeaders } from '#/data/http/signature'
import { type Env, refuse, turnAway } from './answers'

const escaped = (character: string) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`
const encoded = (text: string) =>
  encodeURIComponent(text)
    .replace(/[!'()*]/g, escaped)
    .replaceAll('%20', '+')

/** Of a form with files: the app has a few. Whoever sends a million of them would keep all others waiting. */
const mostFields = 100

/** Told before the form is read. */
function hasFewFields(type: string, body: ArrayBuffer): boolean {
  if (!/^multipart\//i.test(type)) return true
  const [, boundary] = /^multipart\/form-data; ?boundary=([\w-]+)$/.exec(type) ?? [] // as all browsers write it
  if (!boundary) return false
  const bytes = Buffer.from(body)
  let count = 0
  for (let at = bytes.indexOf(boundary); at >= 0 && count <= mostFields; at = bytes.indexOf(boundary, at + 1)) count++
  return count <= mostFields
}

/** A form is signed as its values, since browsers and phones write the same values differently. */
async function signedBody(type: string, body: ArrayBuffer) {
  if (body.byteLength === 0) return ''
  if (type.startsWith('multipart/form-data')) {
    const form = await new Response(body, { headers: { 'content-type': type } }).formData()
    const texts = new Map([...form].filter(([, value]) => typeof value === 'string'))
    return [...texts.keys()]
      .sort()
      .map((name) => `${name}=${texts.get(name)}`)
      .join('&')
  }
  const text = new TextDecoder().decode(body)
  if (!type.startsWith('application/x-www-form-urlencoded')) return text
  return [...new URLSearchParams(text)].map(([name, value]) => `${encoded(name)}=${encoded(value)}`).join('&')
}

/** What the header "Signature" of a request must say. */
export async function signatureOf(
  request: Pick<Request, 'url' | 'headers' | 'arrayBuffer'>,
  secret: string,
): Promise<string> {
  const { pathname, search } = new URL(request.url)
  const headers = signedHeaders.map((name) => `${name}:${request.headers.get(name) ?? ''}\n`).join('')
  const body = await signedBody(request.headers.get('content-type') ?? '', await request.arrayBuffer())
  return createHash('md5').update(`${pathname}${search}\n${headers}\n${body}\n${secret}`).digest('hex')
}

export const needsSignature =
  (secret: string): MiddlewareHandler<Env> =>
  async (c, next) => {
    if (!hasFewFields(c.req.header('content-type') ?? '', await c.req.arrayBuffer()))
      return turnAway(c, 413, 'Too many fields.')
    const request = { url: c.req.url, headers: c.req.raw.headers, arrayBuffer: () => c.req.arrayBuffer() }
    if (c.req.header('signature') === (await signatureOf(request, secret))) return next()
    console.warn(`${c.req.method} ${c.req.path}: the signature is missing or wrong`)
    return refuse(c, 403, "The request's signature is missing or wrong.")
  }
