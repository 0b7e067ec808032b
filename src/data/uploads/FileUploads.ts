import { boolean, type InferOutput, nullish, number, pipe, string, transform, union } from 'valibot'
import { generateMd5 } from '#/base/digests'
import { log, logDebug } from '#/base/log'
import type { Services } from '#/base/Services'
import { maybe, record } from '#/base/schema'
import { HttpManager } from '#/data/http/HttpManager'
import { Files } from '#/platform/Files'

/** Where a file may be put, and whether it lies there already. */
export type UploadCredentialResult = InferOutput<typeof uploadCredentialSchema>
const uploadCredentialSchema = record({
  exists: nullish(boolean(), false),
  publicUrl: maybe(string()),
  credential: maybe(
    record({
      /** The gateway, if it isn't the usual one. */
      workerUrl: maybe(string()),
      key: string(),
      token: string(),
      expires: number(),
    }),
  ),
})

/** Where a file lies now. Servers write it in one of two forms. */
const storedAddress = pipe(
  union([string(), record({ url: string() })]),
  transform((stored) => (typeof stored === 'string' ? stored : stored.url)),
)

interface Options {
  readonly showError?: boolean
  readonly signal?: AbortSignal
}

const fileName = (path: string) => path.slice(path.lastIndexOf('/') + 1)
const fileExtension = (name: string) => (name.includes('.') ? name.slice(name.lastIndexOf('.')) : '')

/**
 * Sends files to the API, which answers with their addresses. A source is one of the app's own files by its path, or a file
 * at hand.
 */
export class FileUploads {
  static make = ({ get }: Services) => new FileUploads(get(HttpManager), get(Files))

  constructor(
    private readonly http: Pick<HttpManager, 'ask' | 'uploadFile'>,
    private readonly files: Pick<Files, 'read'>,
  ) {}

  /** The leave to put a file into the object storage. */
  getUploadCredential(fileExt: string, hash: string, type: string, options: Options = {}) {
    const form = { type, fileExt, hash }
    return this.http.ask('/v1/app/upload/credential', uploadCredentialSchema, { ...options, method: 'POST', form })
  }

  async uploadFile(source: string | File) {
    const file = await this.#open(source)
    const name = `/${file.name}` // the server stores it under this name, slash included
    logDebug(`uploadFile----filePath:${file.name},fileName:${name}`)
    const form = new FormData()
    form.append('file', file, name)
    return this.http.uploadFile('/v1/upload', storedAddress, form)
  }

  async uploadImage(source: string | File, { showError = true } = {}) {
    const file = await this.#open(source)
    log(`uploadImage----extension:${fileExtension(file.name).toLowerCase()},startBytes:0`)
    return this.http.uploadFile('/v1/app/image/upload', storedAddress, wholeFile(file, file.name), { showError })
  }

  /** @param pitch of the voice, in vibrations a second: not all servers find it out themselves. */
  async uploadRecording(source: string | File, { pitch, ...options }: Options & { pitch?: number } = {}) {
    const file = await this.#open(source)
    const name = generateMd5(file.name) + fileExtension(file.name)
    log(`uploadRecording----filePath:${file.name},fileName:${name},startBytes:0`)
    const form = wholeFile(file, name)
    if (pitch !== undefined) form.append('pitch', String(Math.round(pitch)))
    return this.http.uploadFile('/v1/app/recording/upload', storedAddress, form, options)
  }

  async #open(source: string | File): Promise<File> {
    return typeof source === 'string' ? new File([await this.files.read(source)], fileName(source)) : source
  }
}

function wholeFile(file: File, name: string): FormData {
  const form = new FormData()
  form.append('file', file, name)
  form.append('startBytes', '0')
  return form
}
