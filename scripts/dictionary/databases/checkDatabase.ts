/*
 * Decides whether the bytes of a database may be used. checkDatabase opens them through
 * useDatabase, gathers the faults in known answers, definitions and word count, and throws them as
 * one error. Otherwise it returns a count and a digest, which checkSameWords compares across the
 * files of one edition. The worker runs the check before it writes a file, and check.ts runs it
 * again on the finished ones.
 */
import { createHash } from 'node:crypto'
import type { Database } from '@evolu/sqlite-wasm'
import type { DatabaseFile } from '../files.ts'
import { useDatabase } from './database.ts'
import { idOf } from './idOf.ts'

/** What a file holds, to be compared with the others of its edition. */
export interface Contents {
  words: number
  /** Of the words' ids. */
  digest: string
}

const tables = { search: 'search', word: 'words', language: 'translation' }
/**
 * Must equal the versions that tables.ts gives to makeDatabase. If one is raised there alone, the
 * check of that kind fails.
 */
const versions = { search: 1, word: 1, language: 2 }

/** As the app divides a definition by parts of speech. */
const partOfSpeech = /\b([a-zA-Z]+\.(?:\s*&\s*[a-zA-Z]+\.)*)\s*(.*?)(?=\b[a-zA-Z]+\.(?:\s*&\s*[a-zA-Z]+\.)*\s*|$)/gis

/**
 * The pattern must find as many parts as there are lines that begin with a mark such as "n. ". So
 * "n. see etc. here" fails: one marked line, but "etc." opens a second part. A definition without
 * marks passes if no line is blank.
 */
function isWellFormed(definition: string) {
  const lines = definition.split('\n')
  const marked = lines.filter((line) => /^[a-z]+\. \S/.test(line))
  const parts = [...definition.matchAll(partOfSpeech)]
  return lines.every((line) => line.trim()) && parts.length === marked.length && parts.every((part) => part[2]?.trim())
}

/** Each fact that every file of a kind must give, as [question, expected answer]. */
const facts: Record<DatabaseFile['kind'], [sql: string, expected: unknown][]> = {
  search: [
    ["SELECT name FROM search WHERE name LIKE 'appl%' ORDER BY frq DESC LIMIT 1", 'apple'],
    ["SELECT word FROM tense WHERE tenseWord = 'went' LIMIT 1", 'go'],
    ["SELECT word FROM tense WHERE tenseWord = 'left' LIMIT 1", 'leave'],
    ["SELECT word FROM tense WHERE tenseWord = 'children' LIMIT 1", 'child'],
    ["SELECT group_concat(word) FROM tense WHERE tenseWord = 'leaves'", 'leave,leaf'],
    ["SELECT word FROM tense WHERE tenseWord = 'stomachs'", 'stomach'],
    ["SELECT word FROM tense WHERE tenseWord = 'olives'", 'olive'],
    ["SELECT word FROM tense WHERE tenseWord = 'researched' LIMIT 1", 'research'],
    ["SELECT count(*) FROM search WHERE name IN ('goods', 'customs', 'saw', 'leaves', 'thought')", 5],
    ["SELECT group_concat(tenseWord) FROM tense WHERE word = 'hop'", 'hopped,hopped,hopping,hops'],
    ['SELECT count(*) FROM search WHERE frq IS NULL', 0],
  ],
  word: [
    ["SELECT json_array_length(phonetic) FROM words WHERE word = 'APPLE' COLLATE NOCASE", 2],
    ["SELECT phonetic FROM words WHERE word = 'away'", '["əˈweɪ","əˈweɪ"]'],
  ],
  language: [
    [`SELECT count(*) FROM translation WHERE dictId = '${idOf('apple')}'`, 1],
    ["SELECT count(*) FROM translation, json_each(exampleSentences) WHERE coalesce(value ->> 't', '') = ''", 0],
    ["SELECT count(*) FROM translation, json_each(phrases) WHERE coalesce(value ->> 't', '') = ''", 0],
  ],
}

function findFaults(database: Database, kind: DatabaseFile['kind']) {
  const faults: string[] = []
  const questions = [['PRAGMA user_version', versions[kind]], ['PRAGMA quick_check', 'ok'], ...facts[kind]] as const
  for (const [sql, expected] of questions) {
    // Compared by strict equality, so a count must be expected as a number, and a question that
    // finds no row is a fault.
    const answer = database.selectValue(sql)
    if (answer !== expected) faults.push(`${sql}: ${answer} instead of ${expected}`)
  }
  if (kind !== 'word') {
    // A lone blank stands for a missing definition, so the trim leaves it out.
    const definitions = database
      .selectValues(`SELECT description FROM ${tables[kind]} WHERE trim(description) <> ''`)
      .map(String)
    const broken = definitions.filter((text) => !isWellFormed(text))
    if (broken.length) faults.push(`${broken.length} definitions fall apart, such as ${broken.slice(0, 5).join(' | ')}`)
  }
  return faults
}

/** Opens a finished file as the app does and throws when a learner would notice something. */
export const checkDatabase = (file: DatabaseFile, bytes: Uint8Array): Contents =>
  useDatabase(file, bytes, (database) => {
    const { kind } = file
    const faults = findFaults(database, kind)
    // Sorted, so that the digest depends on the ids alone and not on the order of the rows.
    const ids = database.selectValues(`SELECT dictId FROM ${tables[kind]} ORDER BY dictId`)
    if (ids.length < 5000) faults.push(`only ${ids.length} words`)
    if (faults.length) throw new Error(`${file.file}: ${faults.join('; ')}`)
    return { words: ids.length, digest: createHash('sha1').update(ids.join()).digest('hex') }
  })

/** A word that is in one file only is never found without a connection. */
export function checkSameWords(contents: Contents[]) {
  // Equal counts aren't enough: two files of 6000 ids that differ in one id give two digests and
  // throw.
  if (new Set(contents.map(({ digest }) => digest)).size > 1)
    throw new Error(`The files of an edition hold different words: ${contents.map(({ words }) => words).join(', ')}`)
}
