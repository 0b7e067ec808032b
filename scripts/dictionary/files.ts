export type Kind = 'search' | 'word' | 'language'
export type Edition = 'standard' | 'full'

export interface Archive {
  edition: Edition
  archive: string
}

/** One database to build. */
export interface DatabaseFile {
  kind: Kind
  language?: string
  /** The name under which the app keeps it. */
  file: string
  /** The few thousand words of the first days, or all of them. */
  isStarter: boolean
  /** The app fetches an archive when its version is higher than that of the file it has. Raise it when words change. */
  version: number
  /** The names under which the database is offered for download. */
  archives: Archive[]
}

/** The starter files are encrypted as a whole, after they were pressed. */
export const isEncrypted = ({ kind, isStarter }: DatabaseFile) => kind !== 'language' && !isStarter

const search = { kind: 'search', file: 'dict_search.db' } as const
const word = { kind: 'word', file: 'dict_word.db' } as const
const language = (code: string) =>
  ({ kind: 'language', language: code, file: `dict_language_${code}.db` }) satisfies Partial<DatabaseFile>

/** They come with the app, which knows their versions itself. */
export const starterFiles: DatabaseFile[] = [
  { ...search, isStarter: true, version: 4, archives: [] },
  { ...word, isStarter: true, version: 1, archives: [] },
  { ...language('zh_CN'), isStarter: true, version: 0, archives: [] },
  { ...language('zh_TW'), isStarter: true, version: 0, archives: [] },
]

/** What the app downloads; the largest first, since they are built side by side. */
export const downloads: DatabaseFile[] = [
  {
    ...search,
    isStarter: false,
    version: 8,
    archives: [{ edition: 'standard', archive: 'oskerinGa.base.202411081.db.zip' }],
  },
  {
    ...word,
    isStarter: false,
    version: 6,
    archives: [
      { edition: 'standard', archive: 'oskerinGa.word.short.4w.202411071.db.zip' },
      { edition: 'full', archive: 'oskerinGa.word.short.202411071.db.zip' },
    ],
  },
  {
    ...language('zh_TW'),
    isStarter: false,
    version: 7,
    archives: [
      { edition: 'standard', archive: 'oskerinGa.desc.zh-hant.202411211.db.zip' },
      { edition: 'full', archive: 'oskerinGa.short.zh-hant.202411071.db.zip' },
    ],
  },
  {
    ...language('zh_CN'),
    isStarter: false,
    version: 7,
    archives: [
      { edition: 'standard', archive: 'oskerinGa.desc.zh-hans.202411141.db.zip' },
      { edition: 'full', archive: 'oskerinGa.short.zh-hans.202411071.db.zip' },
    ],
  },
  {
    ...language('ja'),
    isStarter: false,
    version: 7,
    archives: [{ edition: 'standard', archive: 'oskerinGa.desc.ja.202701011.db.zip' }],
  },
]

/** One line of `generated/dictionary/manifest.json`, from which the backend answers. */
export interface ManifestEntry extends Archive {
  kind: Kind
  language?: string
  version: number
  bytes: number
  sha256: string
}

/** Lies beside the downloads, for the backend alone. */
export const vocabularyFile = 'vocabulary.json'
