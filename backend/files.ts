import { createReadStream, type Stats } from 'node:fs'
import { stat } from 'node:fs/promises'
import { relative, resolve, sep } from 'node:path'
import { Readable } from 'node:stream'
import type { Context } from 'hono'
import { getMimeType } from 'hono/utils/mime'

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

/**
 * Answers with a file: all of it, the part asked for, or that the caller's copy is still good. Without such a file there
 * is no answer.
 */
export async function sendFile(
  c: Context,
  folder: string,
  address: string,
  more: Record<string, string> = {},
): Promise<Response | undefined> {
  const file = locate(folder, address)
  const info: Stats | undefined = file ? await stat(file).catch(() => undefined) : undefined
  if (!file || !info?.isFile()) return undefined

  const tag = `"${info.size.toString(36)}-${Math.round(info.mtimeMs).toString(36)}"`
  const type = getMimeType(file) ?? 'application/octet-stream'
  const headers: Record<string, string> = {
    'accept-ranges': 'bytes',
    'cache-control': 'no-cache',
    'content-type': type,
    etag: tag,
    'last-modified': info.mtime.toUTCString(),
    'x-content-type-options': 'nosniff',
    ...more,
  }
  // Compressed on its way, the tag comes back marked as weak.
  if (c.req.header('if-none-match')?.replace(/^W\//, '') === tag) return new Response(null, { status: 304, headers })

  const condition = c.req.header('if-range')
  const isSame = !condition || condition === tag || condition === headers['last-modified']
  const range = isSame ? readRange(c.req.header('range') ?? '', info.size) : undefined
  if (range === null)
    return new Response(null, { status: 416, headers: { ...headers, 'content-range': `bytes */${info.size}` } })

  const [start, end] = range ?? [0, info.size - 1]
  headers['content-length'] = String(end - start + 1)
  if (range) headers['content-range'] = `bytes ${start}-${end}/${info.size}`
  const isEmpty = c.req.method === 'HEAD' || info.size === 0
  const body = isEmpty ? null : (Readable.toWeb(createReadStream(file, { start, end })) as ReadableStream)
  return new Response(body, { status: range ? 206 : 200, headers })
}
