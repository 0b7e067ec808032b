import { Hono } from 'hono'
import { string } from 'valibot'
import { read, record } from '#/base/schema'
import { answer, type Env, explain, needsAccount, readBody, refuse } from '../answers'
import { longestText } from '../language/Language'

const usualLevel = 'B1'
const textSchema = record({ text: string() })

/** Help with single texts: what they mean, and how they are better said. */
export const texts = new Hono<Env>()
  .post('/v1/learn/text/:task{translate|improve}', needsAccount, async (c) => {
    const wish = read(textSchema, await c.req.parseBody())
    if (!wish.ok || wish.value.text.length > longestText) return refuse(c, 400, 'The text is missing or too long.')
    const { text } = wish.value
    const { language } = c.var
    if (c.req.param('task') === 'improve') return answer(c, { info: await language.improve(text) })
    const hasChinese = /\p{Script=Han}/u.test(text) // in a diary, often for the one sentence that the learner can't say
    if (!hasChinese) return answer(c, { info: (await language.translate(text)) ?? '' })
    if (language.servers.chat) return answer(c, { info: await language.writeInEnglish(text, usualLevel) })
    return explain(c, 'Chinese can’t be translated here.', '这里还不能把中文译成英文。')
  })
  // This one answers without the usual envelope.
  .post('/v1/app/translate', needsAccount, async (c) => {
    const wish = await readBody(c, textSchema)
    if (!wish || wish.text.length > longestText) return c.json({ error: 'The text is missing or too long.' }, 400)
    return c.json({ translated_text: (await c.var.language.translate(wish.text)) ?? '' })
  })
