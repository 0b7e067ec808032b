import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { TextFollower } from './TextFollower'

/**
 * The sentence counts as out of view until `see` is called.
 */
function followText() {
  const clock = new FakeClock()
  const shown: number[] = []
  let isOut = true
  const text = { scrollTo: (index: number) => void shown.push(index), isOutOfView: () => isOut }
  return { clock, shown, follower: new TextFollower(clock, text), see: () => (isOut = false) }
}

// The rest after 9 seconds starts the ten seconds afresh, so the return comes at 19 and not at 10.
// Sentence 2 is reached meanwhile without scrolling, and is what the return goes to.
test('who scrolls while it plays is brought back ten seconds after the last scrolling', async () => {
  const { clock, shown, follower } = followText()
  follower.setPlaying(true)
  follower.reach(1)
  follower.leave()
  follower.scroll(500)
  await clock.advance(9000)
  follower.rest()
  follower.reach(2)
  expect([shown, follower.state.isSyncShown]).toEqual([[1], true])
  await clock.advance(9999)
  expect(shown).toEqual([1])
  await clock.advance(1)
  expect([shown, follower.state.isSyncShown]).toEqual([[1, 2], false])
  follower.reach(3)
  expect(shown).toEqual([1, 2, 3])
})

// Leaving during a pause sets no timer, and playing later sets none either, so even a minute
// brings nobody back.
test('who scrolls while it is paused is left there, with a way back once it plays', async () => {
  const { clock, shown, follower, see } = followText()
  follower.leave()
  follower.rest()
  expect(follower.state.isSyncShown).toBe(false)
  follower.setPlaying(true)
  follower.reach(1)
  await clock.advance(60_000)
  expect([shown, follower.state.isSyncShown]).toEqual([[], true])
  see()
  follower.scroll(10)
  expect(follower.state.isSyncShown).toBe(false)
  follower.syncToCurrentSentence()
  expect(shown).toEqual([1])
})

// The first grow does nothing, as the voice is still at sentence 0. The second scrolls to 40
// again, and the third is ignored after leaving.
test('a text that comes in pieces is shown where the voice is, unless the learner looks elsewhere', () => {
  const { shown, follower } = followText()
  follower.grow()
  follower.reach(40)
  follower.grow()
  follower.leave()
  follower.grow()
  expect(shown).toEqual([40, 40])
})

test('the bar goes when the learner reads on, and comes on the way back', () => {
  const { follower } = followText()
  const isShownAfter = (offset: number) => {
    follower.scroll(offset)
    return follower.state.isBarShown
  }
  expect([20, 60].map(isShownAfter)).toEqual([true, true]) // the text follows the voice
  follower.leave()
  // From 60, the steps +6 and +5 add up to 11, over the 10 px that hide the bar. Going back, -6
  // starts a new sum and -5 makes it -11, which shows it; +30 hides it again.
  expect([66, 71, 65, 60, 90].map(isShownAfter)).toEqual([true, false, false, true, false])
  follower.scroll(34, true) // without the bar, there is less to scroll
  expect(follower.state.isBarShown).toBe(false)
  expect(isShownAfter(0)).toBe(true)
})
