import { expect, type Page } from '@playwright/test'

/** Finds controls that leave the screen, lose words or squeeze a sign when the phone shows texts at twice their size. */
export async function checkLargeText(page: Page) {
  const phone = await page.context().newCDPSession(page)
  await phone.send('Emulation.setEmulatedOSTextScale', { scale: 2 })
  await expect.poll(() => page.evaluate(findCutControls), 'Controls at twice the text size').toEqual([])
  await phone.send('Emulation.setEmulatedOSTextScale', { scale: 1 })
  await phone.detach()
}

function findCutControls(): string[] {
  const found = new Set<string>()

  /** The box that hides a part of this text: one that clips, or the control itself. */
  const cutting = (text: Text, control: Element) => {
    const range = document.createRange()
    range.selectNodeContents(text)
    const { left, right, top, bottom, width } = range.getBoundingClientRect()
    for (let box = text.parentElement; box && width > 0; box = box.parentElement) {
      const { overflow, webkitLineClamp } = getComputedStyle(box)
      if (webkitLineClamp !== 'none') return null // told to show so many lines
      const place = box.getBoundingClientRect()
      const isOutside =
        left < place.left - 2 || right > place.right + 2 || top < place.top - 2 || bottom > place.bottom + 2
      if (isOutside && (box === control || overflow !== 'visible')) return box
      if (box === control) return null
    }
    return null
  }

  for (const control of document.querySelectorAll('button, a[href], label, input, textarea')) {
    const { left, right, width } = control.getBoundingClientRect()
    if (width < 2 || control.closest('[inert]') || !control.checkVisibility({ visibilityProperty: true })) continue
    const name = control.getAttribute('aria-label') ?? control.textContent
    // Tabs and strips of cards scroll, and the actions of a row wait beside it until it is swiped.
    if (
      (left < -1 || right > innerWidth + 1) &&
      !control.closest('[class*="_softSides_"], [class*="_strip_"], [class*="_pane_"]')
    )
      found.add(`"${name}" leaves the screen`)
    if (control.matches('[type="search"], [type="text"]') && control.scrollHeight > control.clientHeight + 1)
      found.add(`"${name}" is too low for its text`)
    const texts = document.createTreeWalker(control, NodeFilter.SHOW_TEXT)
    while (texts.nextNode())
      if (cutting(texts.currentNode as Text, control)) found.add(`"${name}" doesn't show all of its words`)
    for (const sign of control.querySelectorAll<SVGSVGElement>('svg[width]'))
      if (Number.parseFloat(getComputedStyle(sign).width) < sign.width.baseVal.value - 1)
        found.add(`"${name}" squeezes its sign`)
  }
  return [...found]
}
