import { createHash, randomBytes } from 'node:crypto'
import { existsSync, readFileSync, statSync } from 'node:fs'
import { basename, join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type { ElementHandle, Locator } from 'playwright'
import { published } from '../../backend/articles/published'
import { ask, signIn } from '../../backend/ask'
import { publishedLibraries } from '../../backend/libraries/published'
import { createSilence } from '../../src/platform/createSilence'
import type { Phone } from './Phone'
import type { Trial } from './Trial'

/** Something that learners do and that must not get lost. */
interface Act {
  /** Does it on a phone, and notes in the diary what the screen acknowledges. */
  do(phone: Phone): Promise<void>
  /** What the backend has of it, under the names in the diary: one for each time. */
  find?(trial: Trial): Promise<readonly string[]>
  /** What is on or off in the backend. */
  findValue?(name: string, trial: Trial): Promise<boolean | undefined>
  /** However often a phone in a tunnel asks for it again, it counts once. */
  isOnce?: boolean
}

const collectable = ['map', 'milk', 'table', 'chair', 'window', 'garden']
const switches: Readonly<Record<string, string>> = {
  'Show Answer Details': 'showDetailsAfterCorrect',
  'Word Assessment': 'assessmentEnabled',
}

const wordsOf = async ({ learner }: Trial, table: string) => (await learner.rows(table)).map(({ word }) => String(word))

/** Each phone has its own: which of two changes is the last one is another question. */
const ownOf = (phone: Phone, names: readonly string[]) =>
  phone.trial.random.oneOf(names.filter((_, at) => at % 2 === phone.number % 2))

/** Turns something on or off. Until the screen has said which, it may be either. */
async function toggle(phone: Phone, name: string, address: string, find: (main: Locator) => Locator) {
  const control = find(await phone.open(address))
  const { turn } = phone
  const { diary } = phone.trial
  diary.values.set(name, [false, true])
  await control.click()
  await wait(300)
  const isOn = await control.evaluate((element: HTMLInputElement) => element.checked ?? element.ariaPressed === 'true')
  if (turn === phone.turn) diary.values.set(name, [isOn])
  diary.note(`  ${name}: ${diary.values.get(name)}`)
}

/** What the learner has said to one of those who answer. */
function messagesOf({ folder }: Trial, partner = 'COACH') {
  const lines = readFileSync(join(folder, 'chats.jsonl'), { encoding: 'utf8', flag: 'a+' }).split('\n')
  const messages = lines.filter(Boolean).flatMap((line) => JSON.parse(line).message ?? [])
  return [
    ...new Map(
      messages.filter(({ toUserId }) => toUserId === partner).map((message) => [message.id, message]),
    ).values(),
  ]
}

/** A file of the backend, which there isn't before its first entry. */
function readSaved(trial: Trial, name: string) {
  const file = join(trial.folder, 'articles', name)
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
}

interface Listed {
  id: string
  name: string
  title: string
}

/** What the server answers to the learner with a list. */
async function readList({ backend }: Trial, address: string): Promise<readonly Listed[]> {
  const { result } = await ask(backend, 'GET', address, { token: await signIn(backend, 'robot') })
  return (result as { records: Listed[] }).records
}

/** The learner's library or group of this name, which is made first if there is none. */
async function findOwn(trial: Trial, kind: 'album' | 'article/category', name: string): Promise<string> {
  const known = (await readList(trial, `/v1/learn/${kind}/list`)).find((own) => own.name === name)
  if (known) return known.id
  const { backend } = trial
  const options = { token: await signIn(backend, 'robot'), json: { name } }
  return ((await ask(backend, 'POST', `/v1/learn/${kind}/create`, options)).result as Listed).id
}

/** Writes to whoever the open chat is with. */
async function say(phone: Phone, kind: 'said' | 'asked') {
  const { turn, page } = phone
  const { diary } = phone.trial
  const text = `This is message ${[...diary.most.keys()].filter((name) => name.startsWith(kind)).length}.`
  const field = page.getByRole('textbox', { name: 'Send a message...' })
  const keyboard = page.getByRole('button', { name: 'Keyboard' })
  await field.or(keyboard).waitFor()
  if (await keyboard.isVisible()) await keyboard.click()
  diary.begin([`${kind} ${text}`])
  await field.fill(text)
  await page.getByRole('button', { name: 'Send', exact: true }).click()
  await page.getByRole('log').getByRole('listitem').filter({ hasText: text }).waitFor()
  await wait(300)
  if (turn === phone.turn) diary.acknowledge([`${kind} ${text}`])
}

/** An article to ask about. */
const [read] = published.values()

/** To have another thing tried that learners do, add it here. */
export const acts: Readonly<Record<string, Act>> = {
  learn: {
    async do(phone) {
      await phone.open('/word-learning')
      await phone.type(8, 'answered', 'typed')
      if (!(await phone.page.getByText("Today's learning completed").isVisible())) return
      phone.trial.diary.sure.set('finished a day', 1)
      await phone.page.getByRole('button', { name: 'Learn More' }).click({ timeout: 1000 })
    },
    async find(trial) {
      const days = await trial.learner.rows('user_word_learning_completion_log')
      const answers = (await wordsOf(trial, 'user_word_learning_log')).map((word) => `answered ${word}`)
      return days.some(({ status }) => status === 'DONE') ? [...answers, 'finished a day'] : answers
    },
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
      await main.getByRole('button', { name: /^Word Assessment (Test \d|Go on)/ }).click({ timeout: 2000 })
      const start = phone.page.getByRole('button', { name: /^Start with/ })
      await start.click({ timeout: 1000 }).catch(() => {}) // or it has begun
      await phone.type(3, 'tested')
    },
    async find({ learner }) {
      const items = await learner.rows('word_assessment_items')
      return items.flatMap(({ word, result }) => (result === 'pending' ? [] : `tested ${word}`))
    },
  },
  collect: {
    do(phone) {
      const word = ownOf(phone, collectable)
      return toggle(phone, word, `/word?word=${word}`, (main) => main.locator('[aria-label=Favorite]').first())
    },
    async findValue(name, { learner }) {
      if (!collectable.includes(name)) return undefined
      return (await learner.rows('user_glossary_book_words')).some(({ word }) => word === name)
    },
  },
  keep: {
    async do(phone) {
      const main = await phone.open('/sentence/add')
      await main.getByRole('button', { name: 'My Sentences' }).waitFor()
      const field = main.getByRole('textbox').first()
      const count = [...phone.trial.diary.most.keys()].filter((name) => name.startsWith('kept')).length
      await field.fill(`This is sentence ${count}.`)
      const asked = (await field.elementHandle()) as ElementHandle<Element>
      await phone.give([`kept This is sentence ${count}.`], asked, () =>
        phone.page.getByRole('button', { name: 'Save' }).click(),
      )
    },
    async find({ learner }) {
      return (await learner.rows('user_sentence_book_sentences')).map(({ sentence }) => `kept ${sentence}`)
    },
  },
  talk: {
    async do(phone) {
      await phone.open('/coach/chat')
      await say(phone, 'said')
    },
    find: async (trial) =>
      messagesOf(trial).flatMap(({ messageType, content }) => (messageType === 'text' ? `said ${content}` : [])),
  },
  speak: {
    /** Each recording is three seconds longer than the last one, by which it is found again. */
    async do(phone) {
      const { trial, page, turn } = phone
      const number = 1 + [...trial.diary.most.keys()].filter((name) => name.startsWith('spoken')).length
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
    find: async (trial) =>
      messagesOf(trial).flatMap(({ messageType, content }) => {
        const file = messageType === 'voice' && join(trial.folder, 'uploads', basename(content.url))
        const isWhole = file && statSync(file, { throwIfNoEntry: false })?.size === content.size
        return isWhole ? `spoken ${Math.floor(content.duration / 3)}` : []
      }),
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
      const texts = messagesOf(trial, 'SENTENCE_AGENT').map(({ content }) => String(content))
      return texts.filter((text) => text.startsWith('This is message')).map((text) => `asked ${text}`)
    },
  },
  write: {
    /** Writes an article, and tries again when the app says that it didn't work. */
    async do(phone) {
      const main = await phone.open('/createArticle')
      const field = main.getByRole('textbox').first()
      const number = 1 + [...phone.trial.diary.most.keys()].filter((name) => name.startsWith('wrote')).length
      await field.fill(`This is article ${number}`)
      const asked = (await field.elementHandle()) as ElementHandle<Element>
      const create = main.getByRole('button', { name: 'Create article' })
      await phone.give([`wrote This is article ${number}`], asked, async () => {
        await create.click()
        await wait(1000)
        await create.click({ timeout: 1000 }).catch(() => {}) // it is made
      })
    },
    find: async (trial) =>
      (await readList(trial, '/v4/learn/article/list?type=create&pageSize=100')).map(({ title }) => `wrote ${title}`),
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
      return voices.map(({ audio_url }) => `cloned ${/[0-9a-f]{64}/.exec(String(audio_url))}`)
    },
  },
  dictate: {
    async do(phone) {
      const main = await phone.open('/sentence-library')
      const rows = main.getByRole('listitem').filter({ hasText: 'This is sentence' })
      await rows.first().waitFor({ timeout: 2000 })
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
      const textOf = (id: unknown) => sentences.find((sentence) => sentence.id === id)?.sentence
      const records = await learner.rows('sentence_dictation_records')
      return records.map(({ sentence_id }) => `dictated ${textOf(sentence_id)}`)
    },
  },
  change: {
    do(phone) {
      const name = ownOf(phone, Object.keys(switches))
      return toggle(phone, name, '/study/settings', (main) => main.getByRole('switch', { name }))
    },
    async findValue(name, { learner }) {
      const [row] = await learner.rows('user_settings')
      const settings = (row?.study_settings ?? {}) as Readonly<Record<string, boolean>>
      return settings[switches[name] ?? '']
    },
  },
  study: {
    /** Each visit is a minute longer than the last one, by which it is found again. */
    async do(phone) {
      const { trial } = phone
      const main = await phone.open('/glossary/typing')
      const invitation = (await main.getByText('Tap to Start Practice').elementHandle()) as ElementHandle<Element>
      const minutes = 5 + [...trial.diary.most.keys()].filter((name) => name.startsWith('studied')).length
      const ms = minutes * 60_000
      await phone.give([`studied ${minutes} minutes`], invitation, async () => {
        await phone.context.clock.fastForward(ms)
        await trial.moveClocks(ms)
        await phone.page.getByRole('button', { name: 'Back' }).click()
      })
    },
    async find({ folder }) {
      const lines = readFileSync(join(folder, 'study.jsonl'), { encoding: 'utf8', flag: 'a+' }).split('\n')
      const lengths = lines.filter(Boolean).map((line) => Math.floor(JSON.parse(line).session?.durationMs / 60_000))
      return lengths.filter((length) => length > 4).map((length) => `studied ${length} minutes`)
    },
  },
  share: {
    /** Turns the password of a link on or off. */
    async do(phone) {
      const { page, trial, turn } = phone
      const name = `password ${phone.number}`
      await phone.open(`/share/album?id=${await findOwn(trial, 'album', name)}`)
      await page.getByRole('button', { name: 'More' }).click()
      await page.getByRole('menuitem', { name: 'Share settings' }).click()
      const toggle = page.getByRole('switch', { name: 'Share Password' })
      await toggle.click()
      const isOn = await toggle.isChecked()
      trial.diary.values.set(name, [false, true])
      await page.getByRole('button', { name: 'Save Settings' }).click()
      await page.getByText('Learning library sharing has been updated.').waitFor()
      if (turn === phone.turn) trial.diary.values.set(name, [isOn])
      trial.diary.note(`  ${name}: ${isOn}`)
    },
    async findValue(name, trial) {
      if (!name.startsWith('password ')) return undefined
      const libraries = new Map<string, { name: string }>(readSaved(trial, 'libraries.json').items)
      const shares = new Map<string, { itemId: string; password: string | null }>(
        readSaved(trial, 'shares.json').shares,
      )
      return [...shares.values()].some(
        ({ itemId, password }) => libraries.get(itemId)?.name === name && password !== null,
      )
    },
  },
  receive: {
    isOnce: true,
    /** Opens what somebody else shares. */
    async do(phone) {
      const id = ownOf(phone, [...publishedLibraries.keys()].slice(0, 8))
      const { diary } = phone.trial
      const { turn } = phone
      diary.begin([`received ${id}`])
      await phone.open(`/?link=${encodeURIComponent(`tavrino://album?shareid=${id}`)}`)
      await phone.page.getByRole('button', { name: 'UnFavorite' }).waitFor()
      if (turn === phone.turn) diary.acknowledge([`received ${id}`])
    },
    async find(trial) {
      const lists: [string, string[]][] = readSaved(trial, 'libraries.json').lists ?? []
      return lists.flatMap(([, ids]) => ids.filter((id) => publishedLibraries.has(id)).map((id) => `received ${id}`))
    },
  },
  group: {
    async do(phone) {
      const { page, turn } = phone
      const { diary } = phone.trial
      const name = `Group ${1 + [...diary.most.keys()].filter((name) => name.startsWith('made')).length}`
      const main = await phone.open('/articleCategories')
      await page.getByRole('button', { name: 'Add', exact: true }).click()
      await page.getByRole('textbox', { name: 'Enter group name' }).fill(name)
      diary.begin([`made ${name}`])
      await page.getByRole('button', { name: 'Done' }).click()
      await main.getByRole('listitem').filter({ hasText: name }).waitFor()
      if (turn === phone.turn) diary.acknowledge([`made ${name}`])
    },
    async find(trial) {
      const groups = await readList(trial, '/v1/learn/article/category/list')
      return groups.flatMap(({ name }) => (name.startsWith('Group') ? `made ${name}` : []))
    },
  },
  gather: {
    isOnce: true,
    /** Puts an article into a group. */
    async do(phone) {
      const { page, turn } = phone
      const { diary } = phone.trial
      const id = await findOwn(phone.trial, 'article/category', 'Gathered')
      await phone.open(`/selectArticles?kind=category&id=${id}&name=Gathered`)
      const article = page.getByRole('checkbox').first()
      const name = `gathered ${await article.getAttribute('aria-label')}`
      await article.check()
      diary.begin([name])
      await page.getByRole('button', { name: 'Add (1)' }).click()
      await page.getByText('Added 1 article').waitFor()
      if (turn === phone.turn) diary.acknowledge([name])
    },
    async find(trial) {
      const id = await findOwn(trial, 'article/category', 'Gathered')
      const articles = await readList(trial, `/v4/learn/article/list?source=playlist&categoryId=${id}`)
      return articles.map(({ title }) => `gathered ${title}`)
    },
  },
}
