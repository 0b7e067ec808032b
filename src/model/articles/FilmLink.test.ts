import { expect, test } from 'vitest'
import { BilibiliParser } from './BilibiliParser'
import { findFilmLink } from './FilmLink'

test.each([
  ['https://www.youtube.com/watch?v=a-bcdefgh_1&t=42s', 'a-bcdefgh_1'],
  ['https://youtu.be/a-bcdefgh_1?si=x', 'a-bcdefgh_1'],
  ['m.youtube.com/shorts/a-bcdefgh_1', 'a-bcdefgh_1'],
  ['https://www.youtube-nocookie.com/embed/a-bcdefgh_1', 'a-bcdefgh_1'],
  ['【七只袜子】 https://www.bilibili.com/video/BV1GJ411x7h7/?p=3&share=1', 'BV1GJ411x7h7_p3'],
  ['BV1GJ411x7h7', 'BV1GJ411x7h7_p1'],
  ['https://player.bilibili.com/player.html?bvid=BV1GJ411x7h7&p=2', 'BV1GJ411x7h7_p2'],
  ['（https://youtu.be/a-bcdefgh_1），很好看。', 'a-bcdefgh_1'],
  ['See youtube.com/watch?v=a-bcdefgh_1.', 'a-bcdefgh_1'],
  ['看看这个 https://b23.tv/AbCd123', ''], // only the site knows where it leads
  ['https://www.youtube.com/@somebody', undefined],
  ['https://youtu.be/../a', undefined],
  ['https://youtube.com.example/watch?v=a-bcdefgh_1', undefined],
  ['https://www.bilibili.com/video/BV1GJ411x7h7?p=0', undefined],
  ['https://example.com/x', undefined],
  ['a-bcdefgh_1', undefined],
])('%s leads to the film "%s"', (text, fromId) => {
  expect(findFilmLink(text)?.fromId).toBe(fromId)
})

test.each([
  ['BV1_p2_c345', { bvid: 'BV1', page: 2, cid: '345' }],
  ['BV1', { bvid: 'BV1', page: 1 }],
  ['BV1_px', { bvid: 'BV1', page: 1 }],
])('the id %s names %j', (rawFromId, film) => {
  expect(BilibiliParser.parseStoredFromId(rawFromId)).toEqual({ rawFromId, ...film })
})
