import type { TextKey } from '#/i18n/AppLocalizations'
import type { DictionaryEntry, EntrySection } from '#/model/words/DictionaryEntry'

/** The sections of a word page and what they are called, in their order. */
export const sectionNames = {
  definition: 'Explain',
  relatedWords: 'Related',
  phrases: 'Phrases',
  exampleSentences: 'Examples',
  nativeExampleSentences: 'Sound Excerpts',
} as const satisfies Record<EntrySection, TextKey>

function hasContent(entry: DictionaryEntry, section: EntrySection): boolean {
  if (section === 'definition') return true
  if (section !== 'relatedWords') return entry[section].length > 0
  const { relatedWords, associates } = entry
  return [relatedWords.s, relatedWords.a, associates].some((list) => list.length > 0)
}

export const listSections = (entry: DictionaryEntry) =>
  (Object.keys(sectionNames) as EntrySection[]).filter((section) => hasContent(entry, section))
