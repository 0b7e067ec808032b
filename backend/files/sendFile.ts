import { createReadStream, type Stats } from 'node:fs'
import { stat } from 'node:fs/promises'
import { relative, resolve, sep } from 'node:path'
import { Readable } from 'node:stream'
import type { Context } from 'hono'
import { getMimeType } from 'hono/utils/mime'
import type { StoredFile } from './Files'

/** The file that an address means, if it lies in the folder and isn't hidden. */
function locate(folder: string, address: string): string | undefined {
  try {
    const file = resolve(folder, `.${decodeURIComponent(address)}`)
    const hidden = relative(folder, file)
      .split(sep)
      .some((part) => part.startsWith('.'))
    return hidden ? undefined : file
  } catch {
    return undefined // a broken escape
  }
}

/** The first and last byte asked for, or `null` when there are no such bytes. */
function readRange(header: string, size: number): [number, number] | null | undefined {
  const [match, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header) ?? []
  if (!match || (!first && !last)) return undefined // several ranges, or nonsense: the whole file is a right answer
  const start = first ? Number(first) : Math.max(0, size - Number(last))
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1
  return start <= end ? [start, end] : null
}

/** What there is to send. */
interface Content {
  /** Its ending tells the type. */
  readonly name: string
  readonly size: number
  /** Changes with the content. */
  readonly tag: string
  readonly changedAt: Date
  read(first: number, last: number): ReadableStream<Uint8Array> | Promise<ReadableStream<Uint8Array>>
}

/** Answers with all of it, with the part asked for, or that the caller's copy is still good. */
async function send(c: Context, { name, size, tag, changedAt, read }: Content, more: Record<string, string>) {
  const headers: Record<string, string> = {
    'accept-ranges': 'bytes',
    'cache-control': 'no-cache',
    'content-type': getMimeType(name) ?? 'application/octet-stream',
    etag: tag,
    'last-modified': changedAt.toUTCString(),
    'x-content-type-options': 'nosniff',
    ...more,
  }
  // Compressed on its way, the tag comes back marked as weak.
  if (c.req.header('if-none-match')?.replace(/^W\//, '') === tag) return new Response(null, { status: 304, headers })

  const condition = c.req.header('if-range')
  const isSame = !condition || condition === tag || condition === headers['last-modified']
  const range = isSame ? readRange(c.req.header('range') ?? '', size) : undefined
  if (range === null)
    return new Response(null, { status: 416, headers: { ...headers, 'content-range': `bytes */${size}` } })

  const [first, last] = range ?? [0, size - 1]
  headers['content-length'] = String(last - first + 1)
  if (range) headers['content-range'] = `bytes ${first}-${last}/${size}`
  const body = c.req.method === 'HEAD' || size === 0 ? null : await read(first, last)
  return new Response(body, { status: range ? 206 : 200, headers })
}

/** Answers with a file of a folder. Without such a file there is no answer. */
export async function sendFile(
  c: Context,
  folder: string,
  address: string,
  more: Record<string, string> = {},
): Promise<Response | undefined> {
  const file = locate(folder, address)
  const info: Stats | undefined = file ? await stat(file).catch(() => undefined) : undefined
  if (!file || !info?.isFile()) return undefined
  const { size, mtimeMs, mtime: changedAt } = info
  const tag = `"${size.toString(36)}-${Math.round(mtimeMs).toString(36)}"`
  const read = (start: number, end: number) =>
    Readable.toWeb(createReadStream(file, { start, end })) as ReadableStream<Uint8Array>
  return send(c, { name: file, size, tag, changedAt, read }, more)
}

/** The same for one of those that the API servers share. */
export async function sendStored(
  c: Context,
  file: StoredFile | undefined,
  more: Record<string, string> = {},
): Promise<Response | undefined> {
  return file && send(c, { ...file, tag: `"${file.id}"`, changedAt: file.storedAt }, more)
}
