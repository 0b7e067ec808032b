import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { feedbackRows, listChannels, visibleContactItems } from './contactChannels'
import { feedbackSchema } from './Feedback'

const channels = (...entries: object[]) => entries.map((entry) => parse(feedbackSchema, entry))
const qr = { qrUrl: 'https://a.test/qr.png' }
const hidden = { name: 'hidden', enabled: false, ...qr }

test('rows follow their order, and single channels share one', () => {
  const rows = feedbackRows(
    channels(
      { name: 'last', url: 'https://a.test', method: 'link' },
      { name: 'second', order: 2, ...qr },
      { name: 'group', order: 1, children: [{ name: 'inner', ...qr }] },
      { name: 'third', order: 3, url: 'https://a.test', type: 'X' },
      { name: 'empty group', order: 4, children: [hidden], ...qr },
      hidden,
    ),
  )
  const names = rows.map((row) => [
    row.entry?.name ?? null,
    row.kind === 'contacts' && row.channels.map(({ name }) => name),
  ])
  expect(names).toEqual([
    ['group', ['inner']],
    [null, ['second', 'third', 'empty group']],
    ['last', false],
  ])
})

test('the contact page shows what can be reached, groups opened', () => {
  const list = channels(
    { name: 'plain link', url: 'https://a.test', method: 'link' },
    { name: 'b', ...qr },
    { name: 'group', ...qr, children: [hidden, { name: 'c', order: 9, ...qr }] },
    { name: 'a', order: 1, ...qr },
  )
  expect(visibleContactItems(list).map(({ name }) => name)).toEqual(['a', 'c', 'b'])
  expect(listChannels(list).map(({ name }) => name)).toEqual(['a', 'c', 'plain link', 'b'])
  expect(visibleContactItems(null)).toEqual([])
})
