import type { ElementHandle } from 'playwright'
import { type Acts, ownOf, toggle } from './Act'

/** Where the learner's row in the backend has each. */
const switches: Readonly<Record<string, readonly [column: string, ...path: string[]]>> = {
  'Show Answer Details': ['study_settings', 'showDetailsAfterCorrect'],
  'Word Assessment': ['study_settings', 'assessmentEnabled'],
  'Key Sound': ['typing_settings', 'audio', 'keySoundEnabled'],
  'Word Change Sound': ['typing_settings', 'audio', 'wordChangeSoundEnabled'],
}

export const settings: Acts = {
  change: {
    async do(phone) {
      const { page } = phone
      const name = ownOf(phone, Object.keys(switches))
      if (name.endsWith('Sound')) {
        await phone.open('/glossary/typing')
        await page.getByText('Tap to Start Practice').click()
        await page.getByRole('button', { name: 'Settings' }).click()
      } else await phone.open('/study/settings')
      await toggle(phone, name, page.getByRole('switch', { name }))
    },
    async findValue(name, { learner }) {
      const [row] = await learner.rows('user_settings')
      const find = (value: unknown, key: string) => (value as Record<string, unknown> | null | undefined)?.[key]
      return switches[name]?.reduce(find, row as unknown) as boolean | undefined
    },
  },
  study: {
    /** Each visit is a minute longer than the last one, by which it is found again. */
    async do(phone) {
      const { trial } = phone
      const main = await phone.open('/glossary/typing')
      const invitation = (await main.getByText('Tap to Start Practice').elementHandle()) as ElementHandle<Element>
      const minutes = 4 + trial.diary.next('studied')
      const ms = minutes * 60_000
      await phone.give([`studied ${minutes} minutes`], invitation, async () => {
        await phone.context.clock.fastForward(ms)
        await trial.moveClocks(ms)
        await phone.page.getByRole('button', { name: 'Back' }).click()
      })
    },
    async find({ backend: { db } }) {
      // A chat in another tab, which a real browser would hide, counts the same minutes.
      const practised = await db.sql<{ durationMs: number }[]>`
        select duration_ms from study_sessions where activity_type = 'word_typing'`
      const lengths = practised.map(({ durationMs }) => Math.floor(durationMs / 60_000))
      return lengths.filter((length) => length > 4).map((length) => `studied ${length} minutes`)
    },
  },
  goal: {
    /** The first phone chooses how long the learner studies each day. */
    async do(phone) {
      if (phone.number > 0) return
      const { page } = phone
      const main = await phone.open('/study/today')
      await main.getByRole('button', { name: 'Set Check-in Goal' }).click()
      const slider = page.getByRole('slider', { name: 'Daily Study Duration' })
      await slider.waitFor()
      await phone.choose('goal', [10, 180], async () => {
        const [minutes, ...keys] = phone.trial.random.oneOf([
          [10, 'Home', 'ArrowRight'],
          [180, 'End'],
        ] as const)
        for (const key of keys) await slider.press(key)
        await page.getByRole('dialog').getByText(`${minutes} minutes`).first().waitFor()
        return minutes
      })
    },
    async findValue(name, { learner }) {
      if (name !== 'goal') return undefined
      const [row] = await learner.rows('user_settings')
      return (row?.study_settings as { dailyGoalMinutes: number } | undefined)?.dailyGoalMinutes
    },
  },
}
