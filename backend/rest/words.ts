/*
 * Looks words up for the app and takes in reports of mistakes. A lookup tries the few entries of
 * `onlineWords` first and then the dictionary, and answers null if the app's copy is new enough.
 */
import { Hono } from 'hono'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { answer, type Env, needsAccount, refuse } from '../answers'
import { explainInEnglish, findEntry } from '../dictionary'
import { onlineWords } from '../seed/words'

function findOnlineWord(word: string, language: string): DictionaryEntry | undefined {
  const found = onlineWords.find((entry) => entry.word === word.toLowerCase())
  if (!found) return undefined
  const entry = DictionaryEntry.fromJson({ status: 'extra', translateUpdateTime: 1, ...found })
  return language === 'zh_CN' ? entry : explainInEnglish(entry)
}

/** Words that the learner's phone lacks, and what learners find wrong in the dictionary. */
export const words = new Hono<Env>()
  .get('/v2/word/result', needsAccount, async (c) => {
    const { word = '', lang = '', updateTime } = c.req.query()
    const language = lang.replaceAll('-', '_')
    const entry = findOnlineWord(word, language) ?? (await findEntry(word, language))
    // An app that sends no `updateTime` gets the entry. If the entry has time 1, `updateTime=1`
    // yields null and `updateTime=0` the entry.
    const isKnown = updateTime !== undefined && Number(updateTime) >= (entry?.translateUpdateTime ?? 0)
    return answer(c, isKnown ? null : entry)
  })
  .post('/v1/user/dict/report', needsAccount, async (c) => {
    const report = await c.req.json()
    if (!report.type) return refuse(c, 400, 'The kind of error is missing.')
    // `accountId` comes last, so that a field of that name in the report can't replace it.
    c.var.reports.add({ ...report, accountId: c.var.account.id })
    return answer(c)
  })
