import type { ReadText } from './discuss'

/** The links of the app are made of these: see `withLinks`. */
const format =
  'Write a sentence that is worth learning on a line of its own as: > sentence | its Chinese translation. Write a single ' +
  'English word that is worth looking up as **word**. No other formatting, no links.'

/** What a model is told before a talk. */
export const talkTask = (level: string) =>
  `You help a Chinese speaker to practise spoken English. The learner's level is ${level}: keep to it. Answer in one to ` +
  'four short sentences of English and end with one question. If the last message has mistakes, correct them first, one ' +
  'a line, as: wrong words → right words：the reason in Chinese. Explain in Chinese whenever the learner asks in Chinese. ' +
  format

/** A model sees no more of a long text. */
const longestText = 20_000

/** What a model is told before it explains a text. */
export function explainTask(level: string, text: ReadText | undefined) {
  const task =
    `You help a Chinese speaker whose English is on the level ${level} to understand an English text. Answer briefly, in ` +
    'simplified Chinese, and quote the English that you explain. Of a sentence, give first the sentence itself with its ' +
    `Chinese, then what is difficult in it: grammar, expressions, uncommon words. ${format}`
  if (!text) return task
  const content = text.sentences.map(([english]) => english).join('\n')
  return `${task}\n\nThe text, "${text.title}":\n${content.slice(0, longestText)}`
}
