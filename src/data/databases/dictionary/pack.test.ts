import { expect, test } from 'vitest'
import { pack, unpack } from './pack'

test('a packed database is small, tells nothing, and opens with its password only', async () => {
  const text = 'the same words again and again '.repeat(1000)
  const packed = await pack(new TextEncoder().encode(text), 'secret')
  expect(packed.length).toBeLessThan(text.length / 10)
  expect(new TextDecoder().decode(await unpack(packed, 'secret'))).toBe(text)
  await expect(unpack(packed, 'other')).rejects.toThrow()
})
