/*
 * Checks that a page whose code resolves at once shows its content by the time the first animation
 * ends.
 */
import { expect, test } from 'vitest'
import { renderStack } from '#/ui/testing/renderStack'
import { lazyPage } from './lazyPage'

test('a page is there before it has come in, when its code is', async () => {
  const { navigator } = await renderStack('Home')
  const Word = lazyPage(async () => ({ WordPage: () => 'apple' }), 'WordPage')
  // Listens before the page opens, so that the end can't be missed.
  const shown = new Promise((resolve) => {
    document.addEventListener('animationend', () => resolve(document.body.textContent), { once: true })
  })
  navigator.open({ content: <Word /> })
  expect(await shown).toContain('apple')
})
