/*
 * Learns, types, tests, collects and imports words, and describes word books. Answers are found in
 * logs of their own, one table for each kind of practice, while collected and imported words share
 * the table of the word books. `switch` has neither `find` nor `findValue`: it changes which book
 * the phone learns, so that the other acts meet different words.
 */
import type { Phone } from '../Phone'
import type { Trial } from '../Trial'
import { type Acts, ownOf, toggle } from './Act'

/**
 * The two lists must have no word in common. Both end up in `user_glossary_book_words`, where a
 * collected word would otherwise be reported as imported.
 */
const collectable = ['map', 'milk', 'table', 'chair', 'window', 'garden']
const importable = ['lamp', 'spoon', 'fork', 'plate', 'glass', 'knife', 'shirt', 'shoe', 'coat', 'hat', 'sock', 'belt']

const wordsOf = async ({ learner }: Trial, table: string) => (await learner.rows(table)).map(({ word }) => String(word))

/** Has the phone learn this book from now on. */
export async function learnBook(phone: Phone, name: string) {
  const main = await phone.open('/glossary/book-list')
  // The label may go on after the name. The name becomes part of a pattern, so it must be free of
  // special characters.
  await main.getByRole('button', { name: new RegExp(`^${name}`) }).click()
  await phone.page.getByRole('heading', { name: 'Study Settings' }).waitFor()
}

export const words: Acts = {
  learn: {
    async do(phone) {
      await phone.open('/word-learning')
      await phone.type(8, 'answered', 'typed')
      // `isVisible` doesn't wait: on most screens of a day in progress the act simply ends here.
      if (!(await phone.page.getByRole('heading', { name: "Today's learning completed" }).isVisible())) return
      phone.trial.diary.sure.set('finished a day', 1)
      await phone.page.getByRole('button', { name: 'Learn More' }).click({ timeout: 1000 })
    },
    async find(trial) {
      const days = await trial.learner.rows('user_word_learning_completion_log')
      const answers = (await wordsOf(trial, 'user_word_learning_log')).map((word) => `answered ${word}`)
      // However many days are done, this is named once, which fits the 1 that `do` sets in the
      // diary.
      return days.some(({ status }) => status === 'DONE') ? [...answers, 'finished a day'] : answers
    },
  },
  switch: {
    do: (phone) => learnBook(phone, phone.trial.random.oneOf(['My Vocabulary', 'Kitchen'])),
  },
  type: {
    async do(phone) {
      const main = await phone.open('/glossary/typing')
      await main.getByText('Tap to Start Practice').click()
      await phone.type(5, 'typed')
    },
    find: async (trial) => (await wordsOf(trial, 'typing_practice_records')).map((word) => `typed ${word}`),
  },
  test: {
    isOnce: true,
    async do(phone) {
      const main = await phone.open('/home/glossary', /^Words$/)
      // If the button offers neither a numbered test nor to go on, the tap fails after two
      // seconds.
      await main.getByRole('button', { name: /^Word Assessment (Test \d|Go on)/ }).click({ timeout: 2000 })
      const start = phone.page.getByRole('button', { name: /^Start with/ })
      await start.click({ timeout: 1000 }).catch(() => {}) // or it has begun
      await phone.type(3, 'tested')
    },
    async find({ learner }) {
      const items = await learner.rows('word_assessment_items')
      // A pending word has been picked for the test but has no result yet, so it doesn't count as
      // tested.
      return items.flatMap(({ word, result }) => (result === 'pending' ? [] : `tested ${word}`))
    },
  },
  collect: {
    async do(phone) {
      // Phone 0 chooses among `map`, `table` and `window`, phone 1 among `milk`, `chair` and
      // `garden`.
      const word = ownOf(phone, collectable)
      const main = await phone.open(`/word?word=${word}`)
      await toggle(phone, word, main.locator('[aria-label=Favorite]').first())
    },
    async findValue(name, trial) {
      // For a name that isn't in the list nothing is returned, which leaves it to another act.
      if (collectable.includes(name)) return (await wordsOf(trial, 'user_glossary_book_words')).includes(name)
    },
  },
  describe: {
    /** Gives a word book another description. */
    async do(phone) {
      const { page, trial } = phone
      // The book must already exist, as nothing here makes it. Each phone has its own by its
      // number.
      const name = `Trip ${phone.number}`
      // The time makes the text differ from earlier ones, so seeing it on the screen proves that
      // this change has arrived.
      const text = `Written ${new Date(trial.now()).toISOString()}`
      const main = await phone.open('/home/glossary')
      await main.getByRole('button', { name: 'My Vocabulary', exact: true }).click()
      await page.getByRole('button', { name: `More: ${name}` }).click()
      await page.getByRole('button', { name: 'Edit' }).click()
      await page.getByRole('textbox', { name: 'Enter description (optional)' }).fill(text)
      // Adds the new text to the values that the diary already has for this book, or to an empty
      // description if it has none.
      await phone.choose(name, [...(trial.diary.values.get(name) ?? ['']), text], async () => {
        await page.getByRole('button', { name: 'Confirm' }).click()
        await page.getByRole('button', { name: text }).waitFor()
        return text
      })
    },
    async findValue(name, { learner }) {
      if (!name.startsWith('Trip')) return undefined
      const books = await learner.rows('user_glossary_books')
      return String(books.find((book) => book.name === name)?.description ?? '')
    },
  },
  import: {
    isOnce: true,
    /** Types a list of words. */
    async do(phone) {
      const { page, trial } = phone
      const list = [trial.random.oneOf(importable), trial.random.oneOf(importable)]
      const main = await phone.open('/glossary/import-words')
      await main.getByRole('button', { name: 'My Vocabulary' }).waitFor()
      const field = main.getByRole('textbox')
      await field.fill(list.join('\n'))
      // Both draws may be the same word: `fork` and `fork` give the single name `imported fork`.
      const names = [...new Set(list)].map((word) => `imported ${word}`)
      await phone.make(names, async () => {
        await page.getByRole('button', { name: 'Save' }).click()
        // Words that were there before are fine as well, since they too are in the book
        // afterwards.
        await page.getByText(/words? added|All words already exist/).waitFor()
      })
    },
    async find(trial) {
      const words = await wordsOf(trial, 'user_glossary_book_words')
      return words.flatMap((word) => (importable.includes(word) ? `imported ${word}` : []))
    },
  },
}
