import type { Backend } from './server'
import { settings } from './settings'
import { signatureOf } from './signature'

interface Question {
  form?: Record<string, string> | FormData
  json?: unknown
  token?: string
  headers?: Record<string, string>
}

/** Asks the API as the app does, for the backend's own tests. The path comes without "/api". */
export async function ask(
  backend: Pick<Backend, 'url'>,
  method: 'GET' | 'POST',
  path: string,
  { form, json, token = '', headers }: Question = {},
): Promise<{ code: number; message: string | null; result: unknown }> {
  const isJson = json !== undefined
  const request = new Request(`${backend.url}/api${path}`, {
    method,
    headers: { 'device-id': 'device-1', 'user-agent': 'Test/1', timestamp: String(Date.now()), token, ...headers },
    body: isJson ? JSON.stringify(json) : form instanceof FormData ? form : form && new URLSearchParams(form),
  })
  if (isJson) request.headers.set('content-type', 'application/json')
  request.headers.set('signature', await signatureOf(request.clone(), settings.TAVRINO_SIGNING_SECRET))
  return (await fetch(request)).json()
}

/** Signs a device in and gives its token. */
export async function signIn(backend: Pick<Backend, 'url'>, deviceId = 'device-1'): Promise<string> {
  const answer = await ask(backend, 'POST', '/v1/user/deviceLogin', { headers: { 'device-id': deviceId } })
  return (answer.result as { token: string }).token
}
