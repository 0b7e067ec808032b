import { Converter } from 'opencc-js/cn2t'
import type { Entry } from '../words/entries.ts'
import { readJapanese } from '../words/japanese.ts'

interface Language {
  define(entry: Entry): string | undefined
  /** From the simplified Chinese of a phrase or a sentence. */
  translate(chinese: string): string | undefined
}

/** How a dictionary language gets its texts. */
export function languageOf(code: string): Language {
  if (code === 'ja') {
    const japanese = readJapanese()
    return { define: (entry) => japanese.get(entry.word), translate: () => undefined }
  }
  const translate = code === 'zh_TW' ? Converter({ from: 'cn', to: 'twp' }) : (chinese: string) => chinese
  return { define: (entry) => translate(entry.chinese), translate }
}
