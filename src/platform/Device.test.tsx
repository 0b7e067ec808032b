/*
 * Checks which addresses a BrowserDevice hands over as links and which it refuses, by recording
 * clicks on anchors instead of following them.
 */
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { BrowserDevice } from './Device'

test('a tap may open other apps, but nothing that the browser would run as ours', async () => {
  const links: string[] = []
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    links.push(`${this.target} ${this.href}`)
  })
  const device = new BrowserDevice()
  // A real click, since an address for another app is refused unless the learner has just tapped.
  await userEvent.click(document.body)
  const answers = ['javascript:alert(1)', ' data:text/html,a', 'BLOB:https://a.b/c', 'file:///a', 'chat://group'].map(
    (address) => device.open(address),
  )
  // The answer for the chat link is left out: it depends on whether the window loses focus
  // meanwhile.
  expect((await Promise.all(answers)).slice(0, -1)).toEqual([false, false, false, false])
  expect(links).toEqual(['_self chat://group'])
  expect(await device.open('https://a.b/')).toBe(true)
  expect(links.slice(1)).toEqual(['_blank https://a.b/'])
})
