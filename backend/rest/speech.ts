/*
 * Turns texts into speech, as files or as streams that start before anybody listens. A wish is
 * read, room is taken if no file exists yet, and the wish is noted under its name. Prepared
 * streams wait in this process's memory under a random id; if one isn't there, the noted wish lets
 * the speech be made anew from its name. The file routes also create what is missing, then send it
 * from the speech folder.
 */
import { randomUUID } from 'node:crypto'
import { type Context, Hono } from 'hono'
import { answer, type Env, needsAccount, refuse, refuseForToday } from '../answers'
import { whoAsks } from '../asking'
import { sendFile } from '../files/sendFile'
import { recordings } from '../seed/words'
import { readWish } from '../speech/readWish'
import { nameOf, type Wish } from '../speech/Speech'
import { presetVoices } from '../speech/voices'

/**
 * Ten minutes. The app is told the same span in seconds, 600.
 */
const patienceMs = 600_000

/** What is being spoken already, until somebody listens. */
const prepared = new Map<string, { readonly account: string; readonly speech: ReadableStream<Uint8Array> }>()
/** Of one account. Whoever has more prepared listens to none of them. */
const mostPrepared = 20

/**
 * Keeps a stream for one listener and gives the id to fetch it by. A Map keeps the order of
 * insertion, so the account's oldest come first. With 20 waiting, slice(0, -19) picks the oldest
 * one, and the new one makes 20 again; with up to 19 it picks none.
 */
function prepare(speech: ReadableStream<Uint8Array>): string {
  const id = randomUUID()
  const { account } = whoAsks()
  const own = [...prepared].filter(([, other]) => other.account === account)
  for (const [old, { speech }] of own.slice(0, 1 - mostPrepared)) {
    prepared.delete(old)
    // This is the older stream, not the parameter of the same name. Its failure to cancel doesn't
    // matter, as nobody can reach it any more.
    speech.cancel().catch(() => {})
  }
  prepared.set(id, { account, speech })
  // Without unref, a waiting timer would keep the process from ending.
  setTimeout(() => prepared.delete(id), patienceMs).unref()
  return id
}

/** For its file. Without one, the phone speaks with its own voice. */
const hasRoom = (c: Context<Env>, wish: Wish) =>
  c.var.speech.find(wish) !== undefined || c.var.room.takeSpeech(wish.text)

/** Texts that are spoken. */
export const speech = new Hono<Env>()
  .post('/v2/tts/create', needsAccount, async (c) => {
    // A string is the reason for a refusal, anything else is the wish.
    const wish = readWish(await c.req.parseBody())
    if (typeof wish === 'string') return refuse(c, 400, wish)
    if (!hasRoom(c, wish)) return refuseForToday(c)
    const name = await c.var.speech.create(wish)
    await c.var.wishes.note(name, wish)
    return answer(c, `speech/${name}`)
  })
  .post('/v1/tts/stream/prepare', needsAccount, async (c) => {
    const wish = readWish(await c.req.parseBody())
    if (typeof wish === 'string') return refuse(c, 400, wish)
    const name = nameOf(wish)
    const isKept = c.var.speech.find(wish) !== undefined
    if (!isKept && !hasRoom(c, wish)) return refuseForToday(c)
    // Noted before the address goes out, so that the name in it can be resolved even where the
    // prepared stream isn't known.
    await c.var.wishes.note(name, wish)
    if (isKept) return answer(c, { mode: 'cache', audioUrl: `/speech/${name}` })
    const streamUrl = `/api/v1/tts/stream?id=${prepare(c.var.speech.stream(wish))}&name=${name}`
    return answer(c, { mode: 'stream', streamUrl, expiresIn: patienceMs / 1000 })
  })
  .get('/v1/tts/stream', async (c) => {
    const { id = '', name = '' } = c.req.query()
    const found = prepared.get(id)?.speech ?? (await speakElsewhere(c, name))
    if (!found) return c.notFound()
    // A stream can be read only once, so it leaves the map. A second call with the same id is
    // served by name.
    prepared.delete(id)
    return c.body(found as ReadableStream, 200, { 'content-type': 'audio/mpeg' })
  })

/** For what another server was asked to say. */
async function speakElsewhere(c: Context<Env>, name: string) {
  const wish = await c.var.wishes.find(name)
  return wish && c.var.speech.stream(wish)
}

/**
 * Without such a file, the answer is a 404.
 */
const sendSpeech = async (c: Context<Env>, name: string) =>
  (await sendFile(c, c.var.speech.folder, `/${name}`)) ?? c.notFound()

/** The files of what was spoken, and the recorded sentences of the dictionary. */
export const speechFiles = new Hono<Env>()
  .get('/speech/:name', async (c) => {
    const name = c.req.param('name')
    const kept = await sendFile(c, c.var.speech.folder, `/${name}`)
    const wish = kept ? undefined : await c.var.wishes.find(name)
    // A missing file is made again from its noted wish. Without a wish, the name is tried as it
    // is, which gives the 404 unless the file has appeared meanwhile.
    return kept ?? sendSpeech(c, wish ? await c.var.speech.create(wish) : name)
  })
  .get('/soundtrack/:name', async (c) => {
    const text = recordings.get(c.req.param('name').replace(/\.mp3$/, ''))
    return text ? sendSpeech(c, await c.var.speech.create({ text, voice: 'American man', rate: 1 })) : c.notFound()
  })

/**
 * Only own keys count, so an inherited name such as "toString" is no voice.
 */
const isPreset = (name: string): name is keyof typeof presetVoices => Object.hasOwn(presetVoices, name)

/** How each voice sounds that reads articles. */
export const voiceSamples = new Hono<Env>().get('/:file', async (c) => {
  const voice = c.req.param('file').replace(/\.m4a$/, '')
  if (!isPreset(voice)) return c.notFound()
  const text = `Hello, I'm ${voice}. Let's read a good story together.`
  return sendSpeech(c, await c.var.speech.create({ text, voice, rate: 1 }))
})
