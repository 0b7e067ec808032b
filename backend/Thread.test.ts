import { expect, onTestFinished, test } from 'vitest'
import { Thread } from './Thread'

test('work that takes too long or too much memory ends, and the next one is done', async () => {
  const script = `
    import { serveThread } from '${new URL('./Thread.ts', import.meta.url)}'
    const kept = []
    serveThread({
      add: (one, other) => one + other,
      fill: (bytes) => new Promise(() => kept.push(Buffer.alloc(bytes, 1))),
    })`
  type Tools = { add(one: number, other: number): number; fill(bytes: number): Promise<void> }
  const thread = new Thread<Tools>(new URL(`data:text/javascript,${encodeURIComponent(script)}`), 20_000, {
    memory: 2e8,
  })
  onTestFinished(() => thread.close())
  const add = () => thread.work((tools) => tools.add(1, 2))
  expect(await add()).toBe(3)
  await expect(thread.work((tools) => tools.fill(4e8))).rejects.toThrow('The thread has ended')
  expect(await add()).toBe(3)
})
