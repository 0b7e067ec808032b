import { generateMd5 } from '#/base/digests'

/** Files that stay until the app is reset. */
export const documents = 'documents'
/** Files that may go at any time. */
export const temporary = 'temp'

interface CachePathOptions {
  /** A folder of its own, such as "voiceCache". */
  readonly cacheDirectory?: string
  /** Gives the ending; without it the source's own one does. */
  readonly fileMimeType?: string
}

/** Where a copy of a source (an address, a file name, a key) is kept. The same source always gives the same path. */
export function generateCacheFilePath(
  source: string,
  { cacheDirectory = '', fileMimeType }: CachePathOptions = {},
): string {
  const [base, ending] = fileMimeType
    ? [source, mimeEnding(fileMimeType)]
    : source.includes('.')
      ? splitAt(source, source.lastIndexOf('.'))
      : [source, '.mp3']
  return [documents, ...cacheDirectory.split('/').filter(Boolean), generateMd5(base) + ending].join('/')
}

/** The word list of a book that came from the server. */
export const generateFilePath = (text: string): string => `${documents}/glossary_books/${generateMd5(text)}`

/** Voice messages come in a container that players know by another name. */
const mimeEnding = (mimeType: string) =>
  mimeType === 'voice/ogg' ? '.aac' : `.${/^[^/]+\/([^/]+)/.exec(mimeType)?.[1] ?? 'bin'}`

const splitAt = (text: string, index: number) => [text.slice(0, index), text.slice(index)] as const
