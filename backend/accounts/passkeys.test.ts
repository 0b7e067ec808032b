import { createHash, generateKeyPairSync, randomBytes, sign } from 'node:crypto'
import { isoCBOR } from '@simplewebauthn/server/helpers'
import { afterAll, expect, test, vi } from 'vitest'
import { ask, signIn } from '../ask'
import { startBackend } from '../server'

const backend = await startBackend()
afterAll(() => backend.close())

const post = (path: string, content: { form?: Record<string, string>; json?: unknown }, token?: string) =>
  ask(backend, 'POST', path, { ...content, token })

async function openAccount(name: string): Promise<string> {
  const email = `${name}@example.com`
  await post('/v1/user/sendEmailCode', { form: { email } })
  const code = /\d{8}/.exec(backend.letters.at(-1)?.text ?? '')?.[0] ?? ''
  const { result } = await post('/v1/user/emailLogin', { form: { email, code } }, await signIn(backend, name))
  return (result as { token: string }).token
}

const sha256 = (data: string | Buffer) => createHash('sha256').update(data).digest()

/** A phone that holds one passkey. Anybody who writes one of their own may give it any id. */
function makePhone(id = randomBytes(16).toString('base64url')) {
  const { privateKey, publicKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' })
  const { x = '', y = '' } = publicKey.export({ format: 'jwk' })
  const coordinates = [x, y].map((text) => new Uint8Array(Buffer.from(text, 'base64url'))) as [Uint8Array, Uint8Array]
  const key = isoCBOR.encode(
    new Map<number, number | Uint8Array>([
      ...([
        [1, 2],
        [3, -7],
        [-1, 1],
      ] as const),
      [-2, coordinates[0]],
      [-3, coordinates[1]],
    ]),
  )
  const describeClient = (type: string, challenge: string, origin = backend.url) =>
    Buffer.from(JSON.stringify({ type: `webauthn.${type}`, challenge, origin, crossOrigin: false }))
  /** Its owner is there and has unlocked it. */
  const describeDevice = (counter: number, more = Buffer.alloc(0)) =>
    Buffer.concat([sha256('localhost'), Buffer.from([more.length ? 0x45 : 0x05, 0, 0, 0, counter]), more])
  const answer = (response: Record<string, Buffer>) => ({
    ...{ id, rawId: id, type: 'public-key' },
    response: Object.fromEntries(Object.entries(response).map(([name, data]) => [name, data.toString('base64url')])),
  })
  return {
    id,
    create(challenge: string) {
      const credentialId = Buffer.from(id, 'base64url')
      const made = Buffer.concat([Buffer.alloc(16), Buffer.from([0, credentialId.length]), credentialId, key])
      const attestation = new Map<string, string | Uint8Array | Map<string, string>>([
        ['fmt', 'none'],
        ['attStmt', new Map()],
        ['authData', new Uint8Array(describeDevice(0, made))],
      ])
      const attestationObject = Buffer.from(isoCBOR.encode(attestation))
      return answer({ clientDataJSON: describeClient('create', challenge), attestationObject })
    },
    sign(challenge: string, counter: number, origin?: string) {
      const clientDataJSON = describeClient('get', challenge, origin)
      const authenticatorData = describeDevice(counter)
      const signature = sign('sha256', Buffer.concat([authenticatorData, sha256(clientDataJSON)]), privateKey)
      return answer({ clientDataJSON, authenticatorData, signature })
    },
  }
}

const challengeOf = async (path: string, token?: string) =>
  ((await post(path, { json: {} }, token)).result as { challenge: string }).challenge
const add = async (phone: ReturnType<typeof makePhone>, token: string, challenge?: string) => {
  const json = phone.create(challenge ?? (await challengeOf('/v2/register/options', token)))
  return (await post('/v2/register/verification', { json }, token)).result
}
const open = async (json: unknown) =>
  (await post('/v1/login/verification', { json })).result as { verified: boolean; user: { username: string } | null }

test('a passkey opens its account, each answer once, and only for the page that asked', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const [token, phone] = [await openAccount('anna'), makePhone()]
  expect(await add(phone, token, await challengeOf('/v1/login/options'))).toMatchObject({ verified: false })
  expect(await add(phone, token)).toMatchObject({ verified: true })

  const challenge = await challengeOf('/v1/login/options')
  const answer = phone.sign(challenge, 1)
  expect(await open(answer)).toMatchObject({ verified: true, user: { username: 'anna' } })
  const others = [
    answer,
    phone.sign(await challengeOf('/v1/login/options'), 1), // a copy of the passkey, which has counted less
    phone.sign(await challengeOf('/v1/login/options'), 2, 'https://evil.example'),
    phone.sign(await challengeOf('/v2/register/options', token), 2),
    makePhone(phone.id).sign(await challengeOf('/v1/login/options'), 2),
  ]
  for (const other of others) expect(await open(other)).toMatchObject({ verified: false, user: null })
})

test('nobody takes the place of another’s passkey', async () => {
  const [thief, owner] = [await openAccount('mallory'), await openAccount('ben')]
  await add(makePhone(), thief) // the older account is found first
  const phone = makePhone()
  await add(phone, owner)
  expect(await add(makePhone(phone.id), thief)).toMatchObject({ verified: false })
  const answer = phone.sign(await challengeOf('/v1/login/options'), 1)
  expect(await open(answer)).toMatchObject({ verified: true, user: { username: 'ben' } })
})
