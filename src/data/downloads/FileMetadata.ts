import { read, record, textForm } from '#/base/schema'

const metadataSchema = record({ etag: textForm, lastModified: textForm })

/** Tags made of a digest, which some servers write in capitals or without quotation marks. */
const digest = /^[0-9a-f]{16,128}(-\d+)?$/i

/** The version of a file, as its server told it. */
export class FileMetadata {
  constructor(
    readonly etag: string | null,
    readonly lastModified: string | null,
  ) {}

  static fromHeaders(headers: Headers): FileMetadata {
    return new FileMetadata(headers.get('etag'), headers.get('last-modified'))
  }

  static fromJson(json: unknown): FileMetadata | undefined {
    const metadata = read(metadataSchema, json)
    return metadata.ok ? new FileMetadata(metadata.value.etag, metadata.value.lastModified) : undefined
  }

  /** The tag in the one form in which tags are compared; empty when there is none. */
  get canonicalEtag(): string {
    const [, weak = '', rest = ''] = /^(W\/)?\s*(.*)$/s.exec(this.etag?.trim() ?? '') ?? []
    const value = rest.replace(/^"(.*)"$/s, '$1')
    return value && `${weak}"${digest.test(value) ? value.toLowerCase() : value}"`
  }

  /** Differs from version to version; empty when the server tells nothing. */
  get versionKey(): string {
    if (this.canonicalEtag) return `etag:${this.canonicalEtag}`
    const date = this.lastModified?.trim()
    return date ? `last-modified:${date}` : ''
  }

  /** How this version, the server's, compares with the one on the phone. */
  differenceReason(local: FileMetadata | undefined): string {
    if (!local) return 'missing-local-metadata'
    const [tag, localTag] = [this.canonicalEtag, local.canonicalEtag]
    if (tag && localTag) return tag === localTag ? 'etag-match' : 'etag-changed'
    if (tag || localTag) return 'etag-availability-changed'
    const [date, localDate] = [this.lastModified?.trim(), local.lastModified?.trim()]
    if (date === undefined && localDate === undefined) return 'no-version-headers'
    if (date === undefined || localDate === undefined) return 'last-modified-availability-changed'
    return date === localDate ? 'last-modified-match' : 'last-modified-changed'
  }

  isDifferentFrom(local: FileMetadata | undefined): boolean {
    return !['etag-match', 'last-modified-match', 'no-version-headers'].includes(this.differenceReason(local))
  }
}
