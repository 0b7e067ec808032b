import { Hono } from 'hono'
import { answer, type Env, needsAccount, refuse } from '../answers'

const megabyte = 1024 * 1024

const upload = (limit: number) =>
  new Hono<Env>().post('/', needsAccount, async (c) => {
    const { file } = await c.req.parseBody()
    if (!(file instanceof File)) return refuse(c, 400, 'The file is missing.')
    if (file.size > limit) return refuse(c, 413, 'The file is too large.')
    const name = c.var.uploads.save(file.name, new Uint8Array(await file.arrayBuffer()))
    return answer(c, `${c.var.origin}/assets-host/uploads/${name}`)
  })

/** Files that learners send. The answer is the address of the stored file. */
export const uploads = new Hono<Env>()
  .route('/v1/upload', upload(200 * megabyte))
  .route('/v1/app/image/upload', upload(20 * megabyte))
  .route('/v1/app/recording/upload', upload(50 * megabyte))
  .post('/v1/app/upload/credential', needsAccount, async (c) => {
    const { hash } = await c.req.parseBody()
    const name = c.var.uploads.find(String(hash))
    return answer(c, {
      exists: name !== undefined,
      publicUrl: name ? `${c.var.origin}/assets-host/uploads/${name}` : null,
      credential: null,
    })
  })
