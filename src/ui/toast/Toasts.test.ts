/*
 * Checks on a fake clock that a toast shows for 2300 ms, fades for 250 ms, and that a repeat
 * replaces the one showing.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Toasts } from './Toasts'

test('each toast has its own time, and one that comes again starts anew', async () => {
  const clock = new FakeClock()
  const toasts = new Toasts(clock)
  const seen = () => toasts.state.toasts.map((toast) => toast.message + (toast.isLeaving ? ' (leaving)' : ''))

  toasts.showToast('Saved')
  await clock.advance(1000)
  toasts.showToast('Copied')
  toasts.showToast('Copied')
  expect(seen()).toEqual(['Saved', 'Copied'])

  await clock.advance(1300)
  expect(seen()).toEqual(['Saved (leaving)', 'Copied'])
  await clock.advance(250)
  expect(seen()).toEqual(['Copied'])

  // It is 2550 ms now, so the new toast starts to leave at 4850 and is gone at 5100; the timers of
  // the replaced one find no toast with their id.
  toasts.showToast('Copied')
  await clock.advance(2299)
  expect(seen()).toEqual(['Copied'])
  await clock.advance(251)
  expect(seen()).toEqual([])
})
