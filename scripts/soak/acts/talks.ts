import { setTimeout as wait } from 'node:timers/promises'
import { published } from '../../../backend/articles/published'
import type { Phone } from '../Phone'
import type { Trial } from '../Trial'
import type { Acts } from './Act'

/** An article to ask about. */
const [read] = published.values()

/** What the learner has said to one of those who answer. */
function messagesOf({ backend: { db } }: Trial, partner = 'COACH') {
  // biome-ignore lint/suspicious/noExplicitAny: a text or a recording, as its type says
  return db.sql<{ messageType: string; content: any }[]>`
    select message_type, content from chat_messages where partner = ${partner} and is_own order by position`
}

/** Writes to whoever the open chat is with. */
async function say(phone: Phone, kind: 'said' | 'asked') {
  const { page } = phone
  const text = `This is message ${phone.trial.diary.next(kind)}.`
  const field = page.getByRole('textbox', { name: 'Send a message...' })
  const keyboard = page.getByRole('button', { name: 'Keyboard' })
  await field.or(keyboard).waitFor()
  if (await keyboard.isVisible()) await keyboard.click()
  await phone.make([`${kind} ${text}`], async () => {
    await field.fill(text)
    await page.getByRole('button', { name: 'Send', exact: true }).click()
    await page.getByRole('log').getByRole('listitem').filter({ hasText: text }).waitFor()
    await wait(300)
  })
}

export const talks: Acts = {
  talk: {
    async do(phone) {
      await phone.open('/coach/chat')
      await say(phone, 'said')
    },
    find: async (trial) =>
      (await messagesOf(trial)).flatMap(({ messageType, content }) =>
        messageType === 'text' ? `said ${content}` : [],
      ),
  },
  speak: {
    /** Each recording is three seconds longer than the last one, by which it is found again. */
    async do(phone) {
      const { trial, page, turn } = phone
      const number = trial.diary.next('spoken')
      if (number > 9) return // they may last half a minute
      const main = await phone.open('/coach/chat')
      const speak = page.getByRole('button', { name: 'Voice input' })
      const hold = page.getByRole('button', { name: 'Hold to record' })
      await speak.or(hold).waitFor()
      if (await speak.isVisible()) await speak.click()
      await hold.hover()
      await page.mouse.down()
      try {
        await page.getByRole('button', { name: 'Release to stop' }).waitFor()
        await phone.context.clock.fastForward(number * 3000)
        await trial.moveClocks(number * 3000)
        await wait(500) // of what is too short nothing is kept
        trial.diary.begin([`spoken ${number}`])
      } finally {
        await page.mouse.up()
      }
      const recording = new RegExp(`\\b(${[0, 1, 2].map((extra) => 3 * number + extra).join('|')})''`)
      await main.getByRole('listitem').filter({ hasText: recording }).waitFor()
      await wait(300)
      if (turn === phone.turn) trial.diary.acknowledge([`spoken ${number}`])
    },
    /** Only those that can be heard. */
    async find(trial) {
      const found: string[] = []
      for (const { messageType, content } of await messagesOf(trial)) {
        if (messageType !== 'voice') continue
        const recording = await (await fetch(`${trial.backend.url}/assets-host${content.url}`)).arrayBuffer()
        if (recording.byteLength === content.size) found.push(`spoken ${Math.floor(content.duration / 3)}`)
      }
      return found
    },
  },
  ask: {
    async do(phone) {
      const main = await phone.open(`/article?id=${read?.id}`)
      await main.locator('[data-sentence]').first().waitFor()
      await main.getByRole('button', { name: 'Analyze', exact: true }).click()
      await phone.page.getByRole('dialog', { name: 'AI Analysis' }).getByRole('log').waitFor()
      await say(phone, 'asked')
    },
    async find(trial) {
      // The first question is the app's own.
      const texts = (await messagesOf(trial, 'SENTENCE_AGENT')).map(({ content }) => String(content))
      return texts.filter((text) => text.startsWith('This is message')).map((text) => `asked ${text}`)
    },
  },
}
