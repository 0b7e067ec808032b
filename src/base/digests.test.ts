import { createCipheriv, createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { aesDecrypt, aesEncrypt, generateMd5, generateNamedUuid, generateUuidFromString, sha256OfFile } from './digests'

const texts = ['', 'hello', '你好，世界 😀', 'x'.repeat(1000)]

test.each(texts)('the digests of %j are those of any other program', async (text) => {
  expect(generateMd5(text)).toBe(createHash('md5').update(text).digest('hex'))

  const uuid = generateUuidFromString(text)
  expect(uuid).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)
  const digits = createHash('sha256').update(text).digest('hex')
  expect(await sha256OfFile(new Blob([text]))).toBe(digits)
  expect([uuid.slice(0, 8), uuid.slice(-12)]).toEqual([digits.slice(0, 8), digits.slice(20, 32)])
})

test('encrypts as AES-128-CBC with both halves of the MD5 as key and starting block', async () => {
  const halves = generateMd5('a key')
  const cipher = createCipheriv('aes-128-cbc', halves.slice(0, 16), halves.slice(16))
  const sealed = cipher.update('单词 word', 'utf8', 'base64') + cipher.final('base64')
  expect(await aesEncrypt('单词 word', 'a key')).toBe(sealed)
  expect(await aesDecrypt(sealed, 'a key')).toBe('单词 word')
  const long = '单词 word'.repeat(50_000)
  expect(await aesDecrypt(await aesEncrypt(long, 'a key'), 'a key')).toBe(long)
  expect(await aesDecrypt(sealed, 'another key')).not.toBe('单词 word')
})

test('a text that was never encrypted gives an empty one', async () => {
  expect(await aesDecrypt('', 'a key')).toBe('')
  expect(await aesDecrypt('not Base64!', 'a key')).toBe('')
  expect(await aesDecrypt('YWJj', 'a key')).toBe('')
})

test('a name has the identifier of the standard', () => {
  expect(generateNamedUuid('http://example.com/')).toBe('0a300ee9-f9e4-5697-a51a-efc7fafaba67')
})
