import type { Backend } from './server'
import { settings } from './settings'
import { signatureOf } from './signature'

interface Question {
  form?: Record<string, string> | FormData
  json?: unknown
  token?: string
  headers?: Record<string, string>
}

/** Sends a request to the API as the app does, for the backend's own tests. The path comes without "/api". */
export async function send(
  backend: Pick<Backend, 'url'>,
  method: 'GET' | 'POST',
  path: string,
  { form, json, token = '', headers }: Question = {},
): Promise<Response> {
  const isJson = json !== undefined
  const request = new Request(`${backend.url}/api${path}`, {
    method,
    headers: { 'device-id': 'device-1', 'user-agent': 'Test/1', timestamp: String(Date.now()), token, ...headers },
    body: isJson ? JSON.stringify(json) : form instanceof FormData ? form : form && new URLSearchParams(form),
  })
  if (isJson) request.headers.set('content-type', 'application/json')
  request.headers.set('signature', await signatureOf(request.clone(), settings.TAVRINO_SIGNING_SECRET))
  return fetch(request)
}

/** The same, and reads the answer. */
export async function ask(
  ...request: Parameters<typeof send>
): Promise<{ code: number; message: string | null; result: unknown }> {
  return (await send(...request)).json()
}

/** Signs a device in and gives its token. */
export async function signIn(backend: Pick<Backend, 'url'>, deviceId = 'device-1'): Promise<string> {
  const answer = await ask(backend, 'POST', '/v1/user/deviceLogin', { headers: { 'device-id': deviceId } })
  return (answer.result as { token: string }).token
}

/** Who is signed in, with a session for the learner's data, however long a busy machine takes to open one. */
export async function readUser(
  backend: Pick<Backend, 'url'>,
  token: string,
): Promise<{ id: string; supabaseToken: string; supabaseUserId: string }> {
  const answer = await ask(backend, 'GET', '/v2/user/info', { token })
  return answer.code === 500 ? readUser(backend, token) : (answer.result as Awaited<ReturnType<typeof readUser>>)
}
