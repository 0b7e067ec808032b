import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { ArticleRecordsProvider } from './ArticleRecordsProvider'
import { makeArticle } from './testing'

test('the phone keeps what was opened last, each article once, and no passwords of their shares', () => {
  const preferences = new FakePreferences()
  const learner = { state: { id: 'anna', owner: 'anna' }, subscribe: () => () => {} }
  const open = () => new ArticleRecordsProvider(preferences, learner as never)
  const records = open()
  const shareInfo = { id: 's', link: null, expired: 7, password: 'ABCD', isForward: true, learnId: '1', albumId: null }
  records.addItem(makeArticle({ id: '1', shareInfo }))
  records.addItem(makeArticle({ id: '2' }))
  records.addItem(makeArticle({ id: '1', shareInfo }))
  expect(open().state.records).toMatchObject([{ id: '1', shareInfo: { id: 's', password: null } }, { id: '2' }])
  expect(preferences.get('annaarticleRecords')).not.toContain('ABCD')
})
