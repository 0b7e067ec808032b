/*
 * Puts own sharing functions on the navigator for one test at a time and checks when the share
 * sheet reports that the learner has been served.
 */
import { expect, onTestFinished, test } from 'vitest'
import { BrowserShareSheet } from './ShareSheet'

function standIn(change: object) {
  // Own properties hide those of the prototype, so deleting them afterwards brings the browser's
  // back.
  Object.assign(navigator, change)
  onTestFinished(() => {
    for (const name of Object.keys(change)) Reflect.deleteProperty(navigator, name)
  })
}

test.each([
  ['takes it', undefined, true],
  ['is closed again', 'AbortError', true],
  ['is open already, from a second tap', 'InvalidStateError', true],
  ['comes too late after the tap', 'NotAllowedError', false],
])('when the sheet %s, nobody has to be helped otherwise: %s → %s', async (_, error, expected) => {
  const share = async () => {
    if (error) throw new DOMException('', error)
  }
  standIn({ canShare: () => true, share })
  expect(await new BrowserShareSheet().share({ title: 'A', text: 'B' })).toBe(expected)
})

test('a sheet that takes no pictures is none', async () => {
  // `share` would succeed here, so false can only come from asking `canShare` with the file
  // included.
  standIn({ canShare: ({ files }: ShareData) => !files, share: async () => {} })
  const file = new File([], 'a.png')
  expect(await new BrowserShareSheet().share({ title: 'A', text: 'B', file })).toBe(false)
})
