import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { success } from '#/base/Outcome'
import { LearnerReports, type WordReport } from '#/model/reports/LearnerReports'
import { Sheets } from '#/ui/sheet'
import { renderStack } from '#/ui/testing/renderStack'
import { useWordErrorReport } from './useWordErrorReport'

function Opener() {
  const report = useWordErrorReport()
  return (
    <button type="button" onClick={() => report({ word: 'apple', dictId: '' }, 'WordLearning')}>
      {'Open'}
    </button>
  )
}

test('a report of a known place needs no kind, but words or a picture', async () => {
  const { services, navigator } = await renderStack(null)
  const sent: WordReport[] = []
  const reportError = async (report: WordReport) => {
    sent.push(report)
    return success(null)
  }
  services.add(Sheets, () => new Sheets(navigator)).add<unknown>(LearnerReports, () => ({ reportError }))
  navigator.open({ content: <Opener /> })
  await page.getByRole('button', { name: 'Open' }).click()
  const submit = page.getByRole('button', { name: 'Submit' })
  await page.getByRole('textbox').fill(' ')
  await submit.click()
  await expect.element(page.getByText('Please input the error content.')).toBeVisible()
  expect(sent).toEqual([])
  await page.getByRole('textbox').fill(' Wrong picture. ')
  await submit.click()
  await expect.element(page.getByText('Submitted successfully')).toBeVisible()
  expect(sent).toEqual([{ word: 'apple', dictId: '', type: 'WordLearning', text: 'Wrong picture.' }])
})
