/*
 * Keeps, corrects, dictates and stars sentences and makes folders for them, then reads the
 * learner's rows to see what is there. Typed, drafted and starred sentences lie in one table, so
 * `find` and `findValue` go by the beginning of the text or by the place in the article.
 * `keepSentence` does the typing for `keep` and `correct` here and for the act with the friend.
 * `dictate` depends on `keep`: it needs a sentence that begins with `This is sentence`.
 */
import type { ElementHandle } from 'playwright'
import { published } from '../../../backend/articles/published'
import { swipe } from '../../../e2e/swipe'
import type { Phone } from '../Phone'
import { type Acts, ownOf, toggle } from './Act'

/** An article with sentences to collect. */
const [, read] = published.values()

/** Types a sentence and saves it. */
export async function keepSentence(phone: Phone, sentence: string, names = [`kept ${sentence}`]) {
  // `names` is what the phone is given for the diary. `correct` passes none, because it follows
  // its draft as a value that changes and not as a thing that was kept.
  const main = await phone.open('/sentence/add')
  await main.getByRole('button', { name: 'My Sentences' }).waitFor()
  const field = main.getByRole('textbox').first()
  await field.fill(sentence)
  const asked = (await field.elementHandle()) as ElementHandle<Element>
  await phone.give(names, asked, () => phone.page.getByRole('button', { name: 'Save' }).click())
}

export const sentences: Acts = {
  keep: {
    do: (phone) => keepSentence(phone, `This is sentence ${phone.trial.diary.next('kept')}.`),
    async find({ learner }) {
      const sentences = (await learner.rows('user_sentence_book_sentences')).map(({ sentence }) => String(sentence))
      // Drafts and the friend's sentences begin differently and are left to their own acts.
      return sentences.flatMap((sentence) => (sentence.startsWith('This is') ? `kept ${sentence}` : []))
    },
  },
  correct: {
    /** Writes a sentence, and then translates or deletes it. */
    async do(phone) {
      const { page, trial } = phone
      // Counts the drafts that the diary already has: after `Draft 1` and `Draft 2` comes `Draft
      // 3`.
      const name = `Draft ${[...trial.diary.values.keys()].filter((name) => name.startsWith('Draft')).length + 1}`
      // Until the screen confirms it, the draft may be missing or there, so both values are named.
      await phone.choose(name, ['gone', 'new'], async () => {
        await keepSentence(phone, name, [])
        return 'new'
      })
      const main = await phone.open('/sentence-library')
      const row = main.getByRole('listitem').filter({ hasText: name })
      await swipe(page, row)
      if (trial.random.happens(0.5)) {
        // This tap only opens the dialog. The one that deletes is inside `choose`, so the diary
        // knows of both outcomes before it happens.
        await row.getByRole('button', { name: 'Delete' }).click()
        await phone.choose(name, ['new', 'gone'], async () => {
          await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
          await row.waitFor({ state: 'detached' })
          return 'gone'
        })
      } else {
        await row.getByRole('button', { name: 'Edit' }).click()
        await page.getByRole('textbox', { name: 'Enter translation' }).fill('草稿')
        await phone.choose(name, ['new', 'translated'], async () => {
          await page.getByRole('button', { name: 'Save' }).click()
          await row.getByText('草稿').waitFor()
          return 'translated'
        })
      }
    },
    async findValue(name, { learner }) {
      if (!name.startsWith('Draft')) return undefined
      const sentences = await learner.rows('user_sentence_book_sentences')
      // Compares the whole text, so `Draft 1` isn't mistaken for `Draft 10`.
      const draft = sentences.find(({ sentence }) => sentence === name)
      // A missing row is an answer too: the draft is `gone`.
      return draft ? (draft.translation ? 'translated' : 'new') : 'gone'
    },
  },
  dictate: {
    async do(phone) {
      const main = await phone.open('/sentence-library')
      const rows = main.getByRole('listitem').filter({ hasText: 'This is sentence' })
      // Fails after two seconds if no such sentence has been kept yet.
      await rows.first().waitFor({ timeout: 2000 })
      // `nth` counts from 0, hence the 1 taken off below: number 3 is the row at place 2.
      const number = phone.trial.random.upTo(await rows.count())
      await rows
        .nth(number - 1)
        .locator('[data-index]')
        .first()
        .click()
      await phone.type(3, 'dictated')
    },
    async find({ learner }) {
      const sentences = await learner.rows('user_sentence_book_sentences')
      // A record has just the id of its sentence. If that sentence is no longer there, the name
      // becomes `dictated undefined`.
      const textOf = (id: unknown) => sentences.find((sentence) => sentence.id === id)?.sentence
      const records = await learner.rows('sentence_dictation_records')
      return records.map(({ sentence_id }) => `dictated ${textOf(sentence_id)}`)
    },
  },
  star: {
    /** Collects a sentence of an article, or gives it back. */
    async do(phone) {
      const name = ownOf(phone, ['starred 0', 'starred 1', 'starred 2', 'starred 3'])
      const main = await phone.open(`/article?id=${read?.id}`)
      const sentence = main.locator(`[data-sentence="${name.at(-1)}"]`)
      // Matches only while the star is pressed, so whether it is visible tells whether the
      // sentence is collected.
      const star = sentence.getByRole('button', { name: 'Favorite', pressed: true })
      await toggle(
        phone,
        name,
        sentence,
        () => sentence.dblclick(),
        () => star.isVisible(),
      )
    },
    async findValue(name, { learner }) {
      if (!name.startsWith('starred')) return undefined
      const places = (await learner.rows('user_sentence_book_sentences')).map((row) => String(row.source_position))
      // The last character of the name is the place in the article. The comma after it keeps place
      // 1 from matching 12.
      return places.some((place) => place.includes(`"sentenceIndex":${name.at(-1)},`))
    },
  },
  folder: {
    async do(phone) {
      const { page } = phone
      const name = `Folder ${phone.trial.diary.next('made Folder')}`
      await phone.open('/sentence-library')
      await page.getByRole('heading', { level: 1 }).getByRole('button').click()
      await page.getByRole('button', { name: 'Create Folder' }).click()
      await page.getByRole('textbox', { name: 'Enter folder name' }).fill(name)
      await phone.make([`made ${name}`], async () => {
        await page.getByRole('button', { name: 'Create', exact: true }).click()
        await page.getByText('Folder created').waitFor()
      })
    },
    async find({ learner }) {
      const folders = (await learner.rows('user_sentence_books')).map(({ name }) => String(name))
      return folders.flatMap((name) => (name.startsWith('Folder') ? `made ${name}` : []))
    },
  },
}
