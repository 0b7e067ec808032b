import { expect, test } from 'vitest'
import { signatureOf } from './signature'

const headers = {
  'App-Version': '1.18.0',
  'Device-Id': 'd-1',
  Model: 'Pixel 9',
  Platform: 'Android',
  'Platform-Version': '35',
  Timestamp: '1798761600000',
  'User-Agent': 'Test/1',
}

const fields = new FormData()
fields.append('b', '2')
fields.append('a', '1 2')
fields.append('file', new File(['x'], 'x.png'))
fields.append('b', '3')

// Made with printf and md5sum from the text that has to be signed.
test.each([
  ['the address with its query', '/v5/app/config?a=1&b=2', {}, '64931563c34e16cd8b3ddec3bb15d272'],
  [
    'a form in one spelling, however it was sent',
    '/v1/x',
    { body: 't=&t=a%20b*&n=%e4%bd%a0%7E', headers: { 'content-type': 'application/x-www-form-urlencoded' } },
    '59874d3a48414d6f2cb0b97e95ef13c7',
  ],
  [
    'JSON as it was sent',
    '/v1/x',
    { body: '{"b":1,"a":[2]}', headers: { 'content-type': 'application/json' } },
    'e0aa7fe2f71a50e26ca768e725a3f450',
  ],
  [
    'the last texts of a form with files, by name',
    '/v1/x?fileType=file',
    { body: fields },
    '101ec00f24858f4c0656d887a528d481',
  ],
])('signs %s', async (_, path, { headers: more, ...init }: RequestInit, expected) => {
  const request = new Request(`http://localhost/api${path}`, {
    method: init.body ? 'POST' : 'GET',
    headers: { ...headers, ...(more as Record<string, string>) },
    ...init,
  })
  expect(await signatureOf(request, '0123456789abcdef')).toBe(expected)
})
