/*
 * Feeds both players messages as their frames send them, JSON in a string, and compares the news
 * read from them. Unknown or malformed messages must give empty news, not an error.
 */
import { expect, test } from 'vitest'
import { bilibiliPlayer, type FrameNews, youTubePlayer } from './framePlayers'

// Times are cut, not rounded: 1.2349 seconds become 1234 milliseconds.
test.each<[string, typeof youTubePlayer, unknown, FrameNews]>([
  ['a ready player', youTubePlayer, { event: 'onReady' }, { isReady: true }],
  [
    'a film that plays',
    youTubePlayer,
    { event: 'infoDelivery', info: { playerState: 1, currentTime: 1.2349, duration: 60 } },
    { status: 'playing', positionMs: 1234, durationMs: 60_000 },
  ],
  ['a film that has not begun', youTubePlayer, { info: { playerState: 5, duration: 0 } }, {}],
  ['a film that may not be shown here', youTubePlayer, { event: 'onError', info: 150 }, { status: 'failed' }],
  ['its place', bilibiliPlayer, { event: 'position', value: 1234.9 }, { positionMs: 1234 }],
  ['its end', bilibiliPlayer, { event: 'state', value: 'ended' }, { status: 'completed' }],
  ['a browser that refuses', bilibiliPlayer, { event: 'play_error', value: '' }, { isRefused: true, status: 'paused' }],
  ['a place that is none', bilibiliPlayer, { event: 'position', value: '5' }, {}],
  ['an event without a name', bilibiliPlayer, { event: 7, value: true }, {}],
])('hears of %s', (_, player, message, news) => {
  // `toEqual` ignores keys that are undefined, so a film in state 5 with duration 0 counts as
  // `{}`.
  expect(player.read(JSON.stringify(message))).toEqual(news)
})

test('other messages say nothing', () => {
  // The last two aren't strings: even a proper event is ignored unless it comes as JSON text.
  for (const message of ['{"event":', 'null', 7, { event: 'onReady' }])
    expect([youTubePlayer.read(message), bilibiliPlayer.read(message)]).toEqual([{}, {}])
})
