/*
 * Has learners type an article, bring a recording and clone a voice, and later asks the backend
 * what has arrived. Every `do` hands the phone a name such as `wrote This is article 3`, and its
 * `find` rebuilds the same name from what is stored, so the two spellings must change together.
 * Typed and brought articles come from one list, where a title beginning with `Recording` tells
 * them apart.
 */
import { createHash, randomBytes } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import type { ElementHandle } from 'playwright'
import { createSilence } from '../../../src/platform/createSilence'
import { type Acts, readList } from './Act'

export const articles: Acts = {
  write: {
    /** Writes an article, and tries again when the app says that it didn't work. */
    async do(phone) {
      const main = await phone.open('/createArticle')
      const field = main.getByRole('textbox').first()
      const number = phone.trial.diary.next('wrote')
      await field.fill(`This is article ${number}`)
      // A handle stays with this one element, whereas a locator would look for a match again at
      // each use.
      const asked = (await field.elementHandle()) as ElementHandle<Element>
      const create = main.getByRole('button', { name: 'Create article' })
      await phone.give([`wrote This is article ${number}`], asked, async () => {
        // The second tap is the new try if the form is still there. If the button has gone, it
        // gives up after a second and the error is swallowed.
        await create.click()
        await wait(1000)
        await create.click({ timeout: 1000 }).catch(() => {}) // it is made
      })
    },
    async find(trial) {
      const articles = await readList(trial, '/v4/learn/article/list?type=create&pageSize=100')
      return articles.flatMap(({ title }) => (title.startsWith('Recording') ? [] : `wrote ${title}`))
    },
  },
  bring: {
    /** Brings a recording, which the server makes an article of. */
    async do(phone) {
      const { page } = phone
      const main = await phone.open('/articles')
      await page.getByRole('button', { name: 'New article' }).click()
      const title = `Recording ${phone.trial.diary.next('brought')}`
      // Random bytes at the end make two files differ even where the silence is the same.
      const buffer = Buffer.concat([Buffer.from(await createSilence(1).arrayBuffer()), randomBytes(16)])
      // Listening starts before the tap, or the file chooser could open unnoticed.
      const [chooser] = await Promise.all([
        page.waitForEvent('filechooser'),
        page.getByRole('button', { name: 'Audio or video' }).click(),
      ])
      await phone.make([`brought ${title}`], async () => {
        await chooser.setFiles({ name: `${title}.wav`, mimeType: 'audio/wav', buffer })
        await main.getByRole('listitem').filter({ hasText: title }).waitFor()
      })
    },
    async find(trial) {
      const articles = await readList(trial, '/v4/learn/article/list?type=create&pageSize=100')
      return articles.flatMap(({ title }) => (title.startsWith('Recording') ? `brought ${title}` : []))
    },
  },
  clone: {
    /** Each sample is another one, by which its voice is found again. */
    async do(phone) {
      const main = await phone.open('/settings/voice/clone')
      await main.getByRole('tab', { name: 'Upload Audio' }).click()
      const button = main.getByRole('button', { name: 'Select audio file' })
      const asked = (await button.elementHandle()) as ElementHandle<Element>
      const buffer = Buffer.concat([Buffer.from(await createSilence(1).arrayBuffer()), randomBytes(16)])
      const [chooser] = await Promise.all([phone.page.waitForEvent('filechooser'), button.click()])
      await phone.give([`cloned ${createHash('sha256').update(buffer).digest('hex')}`], asked, () =>
        chooser.setFiles({ name: 'me.wav', mimeType: 'audio/wav', buffer }),
      )
    },
    async find({ learner }) {
      const voices = await learner.rows('user_voice_tones')
      // A match turns into its 64 digits, which have to equal the hash that `do` took of the whole
      // file, random end included. A URL without them gives `cloned null`.
      return voices.map(({ audio_url }) => `cloned ${/[0-9a-f]{64}/.exec(String(audio_url))}`)
    },
  },
}
