import { setImmediate as turn } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { TooMuchWaiting, Turns } from './Turns'

/** Work by "network account", in the order in which it was done. */
function start(limits: Partial<ConstructorParameters<typeof Turns>[0]> = {}) {
  const turns = new Turns({ most: 1, mostOfOne: 1, mostWaiting: 3, ...limits })
  const done: string[] = []
  const ask = async (name: string) => {
    const [network = '', account = ''] = name.split(' ')
    await turns.take(
      async () => {
        done.push(name)
        await turn()
      },
      { network, account },
    )
  }
  return { ask, done }
}

test('whoever asks for much waits in a line of their own, and so do many accounts of one network', async () => {
  const { ask, done } = start()
  await Promise.all(['a 1', 'a 1', 'a 1', 'a 2', 'a 2', 'b 3', 'c 4'].map(ask))
  expect(done).toEqual(['a 1', 'b 3', 'c 4', 'a 2', 'a 1', 'a 2', 'a 1'])
})

test('where the networks aren’t known, each account has its turn', async () => {
  const { ask, done } = start()
  await Promise.all([' 1', ' 1', ' 1', ' 2', ' 3'].map(ask))
  expect(done).toEqual([' 1', ' 2', ' 3', ' 1', ' 1'])
})

test('one account leaves room for others, and more than it may have waiting is refused', async () => {
  const { ask, done } = start({ most: 2 })
  const asked = Promise.all(['a 1', 'a 1', 'a 1', 'a 1', 'b 2'].map(ask))
  await expect(ask('a 1')).rejects.toThrow(TooMuchWaiting)
  await asked
  await ask('a 1')
  expect(done).toEqual(['a 1', 'b 2', 'a 1', 'a 1', 'a 1', 'a 1'])
})

test('where a single piece of work takes long, a network leaves room for others', async () => {
  const { ask, done } = start({ most: 2, mostOfNetwork: 1 })
  await Promise.all(['a 1', 'a 2', 'b 3', 'b 4'].map(ask))
  expect(done).toEqual(['a 1', 'b 3', 'a 2', 'b 4'])
})
