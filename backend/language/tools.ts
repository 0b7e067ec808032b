import { serveThread } from '../Thread'
import { findSentence } from './entries'

/** What understands English takes seconds to load on a busy machine: a new article, which only looks up, doesn't wait for it. */
const lazily =
  <Parameters extends unknown[], Answer>(load: () => Promise<(...parameters: Parameters) => Answer>) =>
  async (...parameters: Parameters) =>
    (await load())(...parameters)

const tools = {
  readDocument: lazily(async () => (await import('./documents')).readDocument),
  translate: lazily(async () => (await import('./translate')).translate),
  tellStory: lazily(async () => (await import('./story')).tellStory),
  converse: lazily(async () => (await import('../coach/converse')).converse),
  discuss: lazily(async () => (await import('../coach/discuss')).discuss),
  improve: lazily(async () => {
    const { improve } = await import('./improve')
    return (text: string) => improve(text).text
  }),
  /** The Chinese of each sentence that we know; empty for the others. */
  findSentences: (sentences: readonly string[]) => sentences.map((sentence) => findSentence(sentence) ?? ''),
}
export type Tools = typeof tools

serveThread(tools)
