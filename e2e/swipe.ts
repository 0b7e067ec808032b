import type { Locator, Page } from '@playwright/test'

/** Uncovers the actions at the end of a row. */
export async function swipe(page: Page, row: Locator) {
  await row.hover({ trial: true }) // once it stands still, and nothing lies over it
  const { x = 0, y = 0, width = 0, height = 0 } = (await row.boundingBox()) ?? {}
  await page.mouse.move(x + width * 0.7, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + 20, y + height / 2, { steps: 10 })
  await page.mouse.up()
  // A click on an action that still moves would scroll, which closes the row.
  await row.evaluate((element) =>
    Promise.all(
      element
        .getAnimations({ subtree: true })
        .filter((animation) => animation instanceof CSSTransition)
        .map(({ finished }) => finished.catch(() => {})),
    ),
  )
}
