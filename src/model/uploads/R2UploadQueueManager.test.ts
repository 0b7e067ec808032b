/*
 * Lets small uploads write down when they begin and end, so that the order shows whether two ever
 * overlap.
 */
import { expect, test } from 'vitest'
import { R2UploadQueueManager } from './R2UploadQueueManager'

test('one upload goes after the other, none while the queue rests, and a failure holds nobody up', async () => {
  const queue = new R2UploadQueueManager()
  const order: string[] = []
  const add = (name: string) =>
    queue.add(async () => {
      order.push(name)
      await Promise.resolve()
      if (name === 'b') throw new Error('lost')
      order.push(`${name} is there`)
    })
  for (const name of ['a', 'b', 'c']) add(name)
  // The first upload begins within the call that adds it, so only b and c are waiting.
  expect(queue.state).toMatchObject({ waitingCount: 2, isProcessing: true })
  await expect.poll(() => queue.state.isProcessing).toBe(false)
  expect(order.splice(0)).toEqual(['a', 'a is there', 'b', 'c', 'c is there'])

  queue.pause()
  for (const name of ['d', 'e']) add(name)
  queue.clear()
  // Clearing drops d and e but does not end the pause, so f has to wait for the resume.
  add('f')
  expect(queue.state).toMatchObject({ waitingCount: 1, isProcessing: false })
  queue.resume()
  await expect.poll(() => order).toEqual(['f', 'f is there'])
})
