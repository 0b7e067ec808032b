import { Hono } from 'hono'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { mapSentenceLists } from '#/model/words/WordSentenceEntry'
import { answer, type Env, needsAccount, refuse } from '../answers'
import { explainInEnglish, findEntry } from '../dictionary'
import { lateWord, onlineWords } from '../seed/words'

/** By account: how often it has asked for the word that is translated late. */
const questions = new Map<string, number>()

function findOnlineWord(word: string, language: string, accountId: string): DictionaryEntry | undefined {
  const found = onlineWords.find((entry) => entry.word === word.toLowerCase())
  if (!found) return undefined
  const entry = DictionaryEntry.fromJson({ status: 'extra', translateUpdateTime: 1, ...found })
  if (language !== 'zh_CN') return explainInEnglish(entry)
  if (entry.word !== lateWord) return entry
  const count = (questions.get(accountId) ?? 0) + 1
  questions.set(accountId, count)
  if (count >= 3) return entry
  const untranslated = mapSentenceLists((list) => entry[list].map((sentence) => ({ ...sentence, t: null })))
  return entry.with({ translation: null, translateUpdateTime: null, ...untranslated })
}

/** Words that the learner's phone lacks, and what learners find wrong in the dictionary. */
export const words = new Hono<Env>()
  .get('/v2/word/result', needsAccount, async (c) => {
    const { word = '', lang = '', updateTime } = c.req.query()
    const language = lang.replaceAll('-', '_')
    const entry = findOnlineWord(word, language, c.var.account.id) ?? (await findEntry(word, language))
    const isKnown = updateTime !== undefined && Number(updateTime) >= (entry?.translateUpdateTime ?? 0)
    return answer(c, isKnown ? null : entry)
  })
  .post('/v1/user/dict/report', needsAccount, async (c) => {
    const report = await c.req.json()
    if (!report.type) return refuse(c, 400, 'The kind of error is missing.')
    c.var.reports.add({ ...report, accountId: c.var.account.id })
    return answer(c)
  })
