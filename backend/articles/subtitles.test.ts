import { expect, test } from 'vitest'
import { readSubtitles } from './subtitles'

test.each([
  ['SRT', '1\n00:00:01,500 --> 00:00:03,000\n<i>Hello there.</i>', [['Hello there.', 1.5, 3]]],
  ['WebVTT without hours', 'WEBVTT\n\n00:01.500 --> 01:03.000 align:start\nHello there.', [['Hello there.', 1.5, 63]]],
  // A rule that looks for a time at each digit would take minutes.
  ['a very long number', '1'.repeat(200_000), []],
])('reads %s', (_, text, sentences) => {
  expect(readSubtitles(text).map(({ sentence, start, end }) => [sentence, start, end])).toEqual(sentences)
})
