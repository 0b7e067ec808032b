/*
 * Checks in a browser how `SliderOption` rounds what it reports.
 */
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { SliderOption } from './SliderOption'

test('a slider reaches its greatest value, whatever its steps add up to', async () => {
  const values: number[] = []
  // One step is 2 / 30 = 0.0666…, reported as 0.07; thirty such rounded steps would make 2.1.
  const option = { title: 'Speed', valueText: '', label: '', value: 0, max: 2, divisions: 30 }
  await render(<SliderOption {...option} onChange={(value) => values.push(value)} />)
  page.getByRole('slider').element().focus()
  await userEvent.keyboard('{ArrowRight}{End}')
  expect(values).toEqual([0.07, 2])
})
