import { expect, onTestFinished, test } from 'vitest'
import { addFunctions } from './olderBrowsers'

test('an older browser learns what the app takes from newer ones', async () => {
  for (const [owner, name] of [
    [URL, 'canParse'],
    [Promise, 'withResolvers'],
    [AbortSignal, 'any'],
  ] as const) {
    const own = Object.getOwnPropertyDescriptor(owner, name)
    onTestFinished(() => void (own && Object.defineProperty(owner, name, own)))
    Reflect.deleteProperty(owner, name)
  }
  addFunctions()

  expect([URL.canParse('https://a/b'), URL.canParse('b'), URL.canParse('b', 'https://a')]).toEqual([true, false, true])
  const { promise, resolve } = Promise.withResolvers<string>()
  resolve('done')
  expect(await promise).toBe('done')
  const end = new AbortController()
  const any = AbortSignal.any([new AbortController().signal, end.signal])
  expect(any.aborted).toBe(false)
  end.abort('enough')
  expect(any.reason).toBe('enough')
  expect(AbortSignal.any([end.signal]).aborted).toBe(true)
})
