import { checkAccessibility, expect, test } from './fixture'
import { savePicture } from './readPicture'

/** Ten past midnight in China, where it is still the day before by the study days. */
test.use({ timezoneId: 'Asia/Shanghai' })

test('the study of a day becomes a picture whose code leads to the product', async ({ page, backend, shownTexts }) => {
  const study = [{ resourceType: 'word', resourceId: 'book', activityType: 'word_player', date: '2026-03-02' }]
  await backend.seed({ study: study.map((session) => ({ ...session, sessionId: 'one', durationMs: 42 * 60_000 })) })
  await page.clock.install({ time: '2026-03-03T00:10:00+08:00' })
  await page.goto('/home/mine')
  await page.getByRole('button', { name: 'Today Study Time' }).click()
  await page.getByRole('button', { name: 'Share Achievement' }).click()
  const card = page.getByRole('main').filter({ hasText: 'Cumulative Check-ins (days)' }).last()
  for (const text of ['42', '01', '2026', '03-03'])
    await expect(card.getByText(text, { exact: true }).first()).toBeVisible()
  await checkAccessibility(page)

  const picture = await savePicture(page, 'Save')
  expect(picture).toMatchObject({ width: 2250, link: backend.url })
  expect(picture.name).toMatch(/^today_share_\d+\.png$/)
  await expect.poll(() => shownTexts).toContain('Picture has been successfully saved to the album.')
})
