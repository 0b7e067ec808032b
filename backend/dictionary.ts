import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { unzipSync } from 'fflate'
import { DatabaseFiles } from '#/data/databases/engine/DatabaseFiles'
import { LocalDatabases } from '#/data/databases/LocalDatabases'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { DictionaryEntryTranslation } from '#/model/words/DictionaryEntryTranslation'
import { mapSentenceLists } from '#/model/words/WordSentenceEntry'
import type { Vocabulary } from '../scripts/dictionary/databases/vocabularyOf'
import { type ManifestEntry, vocabularyFile } from '../scripts/dictionary/files'
import { root, settings } from './settings'

const folder = join(root, 'generated/dictionary')

/** The full edition of one of the app's files. */
function readFile(fileName: string): Blob | undefined {
  const entries: ManifestEntry[] = JSON.parse(readFileSync(join(folder, 'manifest.json'), 'utf8'))
  const [, name] = /^dict_(?:language_)?(.+)\.db$/.exec(fileName) ?? []
  const entry = entries.find(({ kind, language }) => (language ?? kind) === name)
  const file = entry && unzipSync(readFileSync(join(folder, entry.archive)))[fileName]
  return file && new Blob([file as Uint8Array<ArrayBuffer>])
}

async function openFiles(): Promise<LocalDatabases> {
  const preferences = new Map<string, string>()
  const surroundings = {
    preferences: {
      get: (key: string) => preferences.get(key),
      set: (key: string, value: string) => preferences.set(key, value),
      remove: (key: string) => preferences.delete(key),
    },
    files: { read: () => Promise.reject(new Error('Nothing is downloaded here')) },
    hasStarter: (fileName: string) => readFile(fileName) !== undefined,
    loadStarter: readFile,
    lostOwnData() {},
    reportError: console.error,
  }
  return new LocalDatabases(await DatabaseFiles.start('server'), surroundings, settings.TAVRINO_DICTIONARY_PASSWORD)
}

/** All words with their Chinese, for those who have to look through them. */
export const readVocabulary = (): Vocabulary => JSON.parse(readFileSync(join(folder, vocabularyFile), 'utf8'))

let files: Promise<LocalDatabases> | undefined

/**
 * What the files that the app can download have on a word; an inflected form has the entry of its base word. The first
 * question takes half a second: the files are opened in memory.
 */
export async function findEntry(word: string, language: string): Promise<DictionaryEntry | undefined> {
  files ??= openFiles()
  const { dictSearchDB, dictWordDB, dictLanguageDB } = await files
  const { wordTable, tenseTable } = dictSearchDB
  const baseWord = (await tenseTable.searchWordByTenseWord(word))?.word ?? ''
  const row =
    (await dictWordDB.dictTable.getDictionaryInfo(word)) ?? (await dictWordDB.dictTable.getDictionaryInfo(baseWord))
  if (!row) return undefined
  const entry = DictionaryEntry.fromJson(row)
  const frequencies = await wordTable.getWordFrequencies([entry.word])
  const english = entry.with({
    definition: (await wordTable.searchWord(entry.word))?.description,
    frq: frequencies.get(entry.word.toLowerCase()),
  })
  const translation = await dictLanguageDB.translationTable.getTranslation(entry.dictId, language)
  return translation ? english.translate(DictionaryEntryTranslation.fromJson(translation)) : explainInEnglish(english)
}

/** Where nobody translates. Blanks show nothing; without them the app would wait for texts that never come. */
export const explainInEnglish = (entry: DictionaryEntry) =>
  entry.with({
    translation: entry.definition,
    translateUpdateTime: 1,
    ...mapSentenceLists((list) => entry[list].map((sentence) => ({ ...sentence, t: ' ' }))),
  })
