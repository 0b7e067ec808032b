import type { Locator, Page } from '@playwright/test'

/** Puts a row behind another one, by its handle. */
export async function dragRow(page: Page, row: Locator, target: Locator) {
  await row.hover({ trial: true }) // once it stands still, and nothing lies over it
  const [from, to] = [await row.boundingBox(), await target.boundingBox()]
  if (!from || !to) throw new Error('There are no rows')
  const x = from.x + from.width - 28
  await page.mouse.move(x, from.y + from.height / 2)
  await page.mouse.down()
  await page.mouse.move(x, to.y + to.height, { steps: 12 })
  await page.mouse.up()
}
