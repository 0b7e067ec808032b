/*
 * Takes in files from learners in two ways. `uploads` asks for an account and reads whole forms
 * into memory; `uploadGateway` asks instead for the leave in the headers, which
 * `/v1/app/upload/credential` gives out. A large file then goes through `/init`, `/part` for each
 * piece and `/complete`, or in one go through `/upload`. This code remembers nothing between these
 * requests: each brings its key, and the size of the parts comes back as the id of the upload.
 */
import { type Context, Hono } from 'hono'
import { answer, type Env, needsAccount, refuse, refuseForToday } from '../answers'
import { whoAsks } from '../asking'
import { contentOf } from '../files/FileStore'
import { measurement } from '../Uploads'

const megabyte = 1024 * 1024

const largestSample = 50 * megabyte
const usualFilm = 50 * megabyte

const addressOf = (c: Context<Env>, name: string) => `${c.var.origin}/assets-host/uploads/${name}`

const upload = (limit: number) =>
  new Hono<Env>().post('/', needsAccount, async (c) => {
    const { file } = await c.req.parseBody()
    // A plain text field arrives as a string and a missing one as undefined; neither is a `File`.
    if (!(file instanceof File)) return refuse(c, 400, 'The file is missing.')
    if (file.size > limit) return refuse(c, 413, 'The file is too large.')
    const name = await c.var.uploads.save(c.var.account.id, file.name, new Uint8Array(await file.arrayBuffer()))
    return answer(c, addressOf(c, name))
  })

/** Files that learners send. The answer is the address of the stored file. */
export const uploads = new Hono<Env>()
  .route('/v1/upload', upload(20 * megabyte)) // larger ones come in parts
  .route('/v1/app/image/upload', upload(20 * megabyte))
  .post('/v1/app/recording/upload', needsAccount, async (c) => {
    const { file, pitch } = await c.req.parseBody()
    if (!(file instanceof File)) return refuse(c, 400, 'The file is missing.')
    if (file.size > largestSample) return refuse(c, 413, 'The file is too large.')
    const { account, hosted, voiceSamples, origin } = c.var
    const place = await voiceSamples.save(
      account.id,
      file.name,
      new Uint8Array(await file.arrayBuffer()),
      Number(pitch),
    )
    // Not awaited, so the learner's answer doesn't wait for the tidying. The `catch` must stay: by
    // default, a rejection that nobody handles ends a Node process.
    voiceSamples.removeUnused(hosted).catch((error) => console.warn('Samples without a voice stay:', error))
    return answer(c, `${origin}/assets-host/voice-samples/${place}`)
  })
  .post('/v1/app/upload/credential', needsAccount, async (c) => {
    const { hash, fileExt = '', type } = await c.req.parseBody()
    const { account, room, uploads } = c.var
    const owner = type === 'test' ? measurement : account.id
    const name = await uploads.find(String(hash))
    // For measurements it is enough that the file is there. An account must also pass `own`, or it
    // goes on to a credential as if the file were new.
    if (name && (owner === measurement || (await uploads.own(owner, name))))
      return answer(c, { exists: true, publicUrl: addressOf(c, name), credential: null })
    // Nobody tells its size here.
    if (!room.take({ ...whoAsks(), network: '' }, usualFilm)) return refuseForToday(c)
    const credential = await uploads.allow(owner, String(hash), String(fileExt))
    return answer(c, { exists: false, publicUrl: null, credential: credential ?? null })
  })

/** The leave that the API gave for this file. */
const leaveOf = (c: Context<Env>) => ({
  key: c.req.header('x-upload-key') ?? '',
  token: c.req.header('x-upload-token') ?? '',
  expires: Number(c.req.header('x-upload-expires')),
})

/** In place of the size of its parts. */
const wholeFile = 0
const mostParts = 10_000

async function complete(c: Context<Env>, size: number, count: number) {
  const leave = leaveOf(c)
  // Written as a negation so that NaN, from a missing or unreadable `partCount`, is refused too:
  // `count <= 0` would let it through.
  if (!(count > 0 && count <= mostParts)) return c.json({ error: 'How many parts?' }, 400)
  const isDone = await c.var.uploads.join(leave, size, count)
  return isDone
    ? c.json({ publicUrl: addressOf(c, leave.key) })
    : c.json({ error: 'Parts are missing or damaged.' }, 409)
}

/** It is written as it comes: the parts of all who send films at the same time would fill the memory. */
async function savePart(c: Context<Env>, size: number, number: number) {
  // The body is streamed if nobody has read it yet and its length is announced; otherwise it is
  // read into memory first. `stream` hands out the same body at each call, so its content can be
  // read just once.
  const { body, bodyUsed } = c.req.raw
  const length = Number(c.req.header('content-length'))
  const content =
    body && !bodyUsed && length > 0
      ? { size: length, stream: () => body }
      : contentOf(new Uint8Array(await c.req.arrayBuffer()))
  await c.var.uploads.savePart(leaveOf(c).key, size, number, content)
}

/** Takes large files, whole or in parts: the id of an upload is the size of its parts. */
export const uploadGateway = new Hono<Env>()
  .use(async (c, next) => ((await c.var.uploads.isAllowed(leaveOf(c))) ? next() : c.json({ error: 'No leave.' }, 403)))
  .post('/upload', async (c) => {
    await savePart(c, wholeFile, 1)
    return complete(c, wholeFile, 1)
  })
  .post('/init', async (c) => {
    // A size of 1000000 gives the id "1000000". The answer also lists the parts stored for this
    // key and size, so an interrupted upload can go on if it keeps to its size.
    const size = Number(c.req.query('chunkSize'))
    if (!Number.isInteger(size) || size <= 0) return c.json({ error: 'The size of the parts is missing.' }, 400)
    return c.json({ uploadId: String(size), parts: await c.var.uploads.listParts(leaveOf(c).key, size) })
  })
  .post('/part', async (c) => {
    const [size, number] = [Number(c.req.query('uploadId')), Number(c.req.query('partNumber'))]
    if (!Number.isInteger(size) || !Number.isInteger(number) || number < 1) return c.json({ error: 'Which part?' }, 400)
    await savePart(c, size, number)
    return c.json({})
  })
  .post('/abort', async (c) => {
    await c.var.uploads.removeParts(leaveOf(c).key, Number(c.req.query('uploadId')))
    return c.json({})
  })
  .post('/complete', (c) => complete(c, Number(c.req.query('uploadId')), Number(c.req.query('partCount'))))
