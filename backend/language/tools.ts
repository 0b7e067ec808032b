import { serveThread } from '../Thread'

/** The dictionary and what understands English take seconds to load on a busy machine: who reads a document doesn't need them. */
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
  findSentences: lazily(async () => {
    const { findSentence } = await import('./entries')
    return (sentences: readonly string[]) => sentences.map((sentence) => findSentence(sentence) ?? '')
  }),
}
export type Tools = typeof tools

serveThread(tools)
