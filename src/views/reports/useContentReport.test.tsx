import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { type Outcome, refusal, success } from '#/base/Outcome'
import { type ContentReport, LearnerReports } from '#/model/reports/LearnerReports'
import { Sheets } from '#/ui/sheet'
import { renderStack } from '#/ui/testing/renderStack'
import { useContentReport } from './useContentReport'

function Opener() {
  const report = useContentReport()
  return (
    <button type="button" onClick={() => report({ from: 'learn', fromId: 'a1' })}>
      {'Open'}
    </button>
  )
}

test('a report needs a reason and nothing else, and a failure leaves it as it was written', async () => {
  const { services, navigator } = await renderStack(null)
  const sent: ContentReport[] = []
  let answer: Outcome<null, 'report'> = refusal('report')
  const report = async (report: ContentReport) => {
    sent.push(report)
    return answer
  }
  services.add(Sheets, () => new Sheets(navigator)).add<unknown>(LearnerReports, () => ({ report }))
  navigator.open({ content: <Opener /> })
  await page.getByRole('button', { name: 'Open' }).click()
  const submit = page.getByRole('button', { name: 'Submit' })
  const reason = page.getByRole('button', { name: 'ReportType_Insults' })
  await expect.element(submit).toBeDisabled()
  await reason.click()
  await reason.click()
  await expect.element(submit).toBeDisabled()
  await reason.click()
  await submit.click()
  await expect.element(submit).toBeEnabled()
  answer = success(null)
  await submit.click()
  await expect.element(page.getByText('Report submitted')).toBeVisible()
  const written = { type: 'Insults/Attacks', from: 'learn', fromId: 'a1', text: '' }
  expect(sent).toEqual([written, written])
})
