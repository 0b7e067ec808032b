import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Clock } from '#/base/Clock'
import type { Article } from '#/model/articles/Article'
import { ArticleAssets } from '#/model/articles/ArticleAssets'
import { makeArticle } from '#/model/articles/testing'
import { Device } from '#/platform/Device'
import { renderStack } from '#/ui/testing/renderStack'
import { useTextsAhead } from './useTextsAhead'

function Articles({ items }: { items: readonly Article[] }) {
  useTextsAhead(items)
  return 'Articles'
}

test('texts that a tunnel kept away come after it', async () => {
  const { services, navigator, clock } = await renderStack('Home')
  const asked: string[] = []
  const fetchAhead = async ({ id }: Article) => {
    asked.push(id)
    if (asked.length === 1) throw new Error('In a tunnel')
  }
  let leaveTunnel = (_: string) => {}
  const onNetwork = (listener: typeof leaveTunnel) => {
    leaveTunnel = listener
    return () => {}
  }
  services
    .add(ArticleAssets, () => ({ fetchAhead }) as never)
    .add(Device, () => ({ isSavingData: false, onNetwork }) as never)
    .add(Clock, () => clock)
  navigator.open({ content: <Articles items={['a', 'b'].map((id) => makeArticle({ id, status: 'DONE' }))} /> })
  await expect.element(page.getByText('Articles')).toBeVisible()
  await clock.advance(2000)
  leaveTunnel('wifi')
  await clock.advance(2000)
  expect(asked).toEqual(['a', 'a', 'b'])
})
