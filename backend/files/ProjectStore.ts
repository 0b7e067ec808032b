import type { Hosted } from '../hosted/Hosted'
import type { Content, FileStore } from './FileStore'

const bucket = '/storage/v1/object/server-files'

/** Files in the storage of the hosted project, where all API servers reach them. */
export class ProjectStore implements FileStore {
  constructor(private readonly hosted: Pick<Hosted, 'send'>) {}

  async write(id: string, content: Content) {
    // With its length, a file that breaks off on its way isn't taken for a whole one.
    const headers = { 'content-type': 'application/octet-stream', 'content-length': String(content.size) }
    const body = content.stream() as unknown as ReadableStream
    const init: RequestInit & { duplex: 'half' } = { method: 'POST', headers, body, duplex: 'half' }
    await (await this.hosted.send(`${bucket}/${id}`, init)).text()
  }

  async read(id: string, first: number, last: number) {
    const headers = { range: `bytes=${first}-${last}`, 'accept-encoding': 'identity' }
    return (await this.hosted.send(`${bucket}/${id}`, { headers })).body as ReadableStream<Uint8Array>
  }

  async remove(ids: readonly string[]) {
    const headers = { 'content-type': 'application/json' }
    const body = JSON.stringify({ prefixes: ids })
    await (await this.hosted.send(bucket, { method: 'DELETE', headers, body })).text()
  }
}
