/*
 * Checks that secrets give way to a marker while the text around them stays. It goes from single
 * texts through the messages of failed JSON parsing and nested values to the logger, which has to
 * scrub whatever it is handed.
 */
import { expect, test } from 'vitest'
import { AppLogger } from './log'
import { scrub, scrubText } from './scrub'

// A name counts only directly before its equals sign, so "token = 5" stays. The bracket ends a
// value and a trailing quotation mark is put back.
test.each([
  ['https://a.test/b?lang=en&Token=abc&word=go', 'https://a.test/b?lang=en&Token=[Filtered]&word=go'],
  [
    'failed at "https://a.test/b?access_token=a%2Eb") twice',
    'failed at "https://a.test/b?access_token=[Filtered]") twice',
  ],
  ['AUTHORIZATION=abc', 'AUTHORIZATION=[Filtered]'],
  ['https://a.test/file?X-Amz-Signature=12ab"', 'https://a.test/file?X-Amz-Signature=[Filtered]"'],
  ['search_session_id=search-1', 'search_session_id=search-1'],
  ['a token = 5, or none', 'a token = 5, or none'],
])('%s', (text, clean) => {
  expect(scrubText(text)).toBe(clean)
})

test('an error about damaged data does not quote it', () => {
  // Both fail at the letter m, so one pattern fits both. The second has quotation marks inside and
  // is long enough to be quoted only in part.
  for (const data of ['my diary', `{"a": 1, "b": my "diary" of ${'many '.repeat(20)}words}`]) {
    const error = (() => {
      try {
        return JSON.parse(data)
      } catch (exception) {
        return String(exception)
      }
    })()
    expect(scrubText(error)).toMatch(/^SyntaxError: Unexpected token 'm', \[Filtered\] is not valid JSON$/)
  }
})

test('secrets are found at any depth, and everything else stays as it was', () => {
  const time = new Date(0)
  // The object under "authorization" goes as a whole, while the number 401 and the empty password
  // stay.
  const value = { code: 401, deep: [{ authorization: { a: 1 }, url: '/?token=a', time }], password: '', none: null }
  expect(scrub(value)).toEqual({
    code: 401,
    deep: [{ authorization: '[Filtered]', url: '/?token=[Filtered]', time }],
    password: '',
    none: null,
  })
  expect(scrub({ code: '123456' })).toEqual({ code: '[Filtered]' })
})

test('no secret comes into the log, whoever writes it', () => {
  const logger = new AppLogger()
  const exception = new Error('GET /a?token=abc')
  // The stack repeats the message, so the token arrives by three ways.
  logger.write('error', 'GET /a?token=abc failed', { exception, stackTrace: exception.stack })
  const [entry] = logger.history
  expect([entry?.text, entry?.exception, entry?.stackTrace].join()).not.toContain('abc')
})
