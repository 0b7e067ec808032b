import { converse } from '../coach/converse'
import { discuss } from '../coach/discuss'
import { serveThread } from '../Thread'
import { readDocument } from './documents'
import { improve } from './improve'
import { findSentence } from './knowledge'
import { tellStory } from './story'
import { translate } from './translate'

const tools = {
  readDocument,
  translate,
  tellStory,
  converse,
  discuss,
  improve: (text: string) => improve(text).text,
  /** The Chinese of each sentence that we know; empty for the others. */
  findSentences: (sentences: readonly string[]) => sentences.map((sentence) => findSentence(sentence) ?? ''),
}
export type Tools = typeof tools

serveThread(tools)
