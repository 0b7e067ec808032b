import type { Entry } from '../words/entries.ts'

type Pair = readonly [english: string, chinese: string]

/** All words with their Chinese, for the backend, which looks through them when it explains and corrects English. */
export interface Vocabulary {
  /** The most frequent first. */
  readonly entries: readonly {
    readonly word: string
    readonly chinese: string
    readonly phrases: readonly Pair[]
    readonly examples: readonly Pair[]
  }[]
  /** What each inflected form comes from, the most frequent word first. */
  readonly forms: readonly { readonly form: string; readonly word: string }[]
}

const pairs = (list: readonly (readonly [string, string?])[]) =>
  list.map(([english, chinese = '']): Pair => [english, chinese])

export const vocabularyOf = (entries: readonly Entry[]): Vocabulary => ({
  entries: entries.map(({ name, chinese, english, phrases, examples }) => ({
    word: name,
    chinese: chinese || english,
    phrases: pairs(phrases),
    examples: pairs(examples),
  })),
  forms: entries.flatMap(({ name, forms }) => forms.map(([form]) => ({ form, word: name }))),
})
