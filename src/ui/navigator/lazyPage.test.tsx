import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'
import { lazyPage } from './lazyPage'

test('a page is there while it comes in, when its code is', async () => {
  const { navigator } = await renderStack('Home')
  const Word = lazyPage(async () => ({ WordPage: () => 'apple' }), 'WordPage')
  navigator.open({ content: <Word /> })
  await expect.element(page.getByText('apple'), { timeout: 200 }).toBeVisible()
})
