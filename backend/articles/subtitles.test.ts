/*
 * Checks how subtitle files are read into timed lines, English apart from Chinese, and how such
 * lines are joined into sentences. Times are in seconds throughout.
 */
import { expect, test } from 'vitest'
import { joinSubtitles, readSubtitles } from './subtitles'

// Hours may be missing: 01:03.000 is 60 + 3 = 63 seconds. A cue without text gives no line.
test.each([
  ['SRT', '1\n00:00:01,500 --> 00:00:03,000\n<i>Hello there.</i>', [['Hello there.', 1.5, 3]]],
  ['WebVTT without hours', 'WEBVTT\n\n00:01.500 --> 01:03.000 align:start\nHello there.', [['Hello there.', 1.5, 63]]],
  [
    'SRT with an empty one',
    '1\n00:00:01,500 --> 00:00:03,000\n\n2\n00:00:04,000 --> 00:00:05,000\nHi.',
    [['Hi.', 4, 5]],
  ],
  // A rule that looks for a time at each digit would take minutes.
  ['a very long number', '1'.repeat(200_000), []],
])('reads %s', (_, text, lines) => {
  expect(readSubtitles(text).english.map(({ text, start, end }) => [text, start, end])).toEqual(lines)
})

// The middle cue lasts 0.01 seconds and only repeats the finished line, and the last one shows it
// again above the new words. Each line must come out once, with its own cue's times and without
// the tags inside.
test('reads what a machine writes along once, although it shows each line again', () => {
  const { english } = readSubtitles(`WEBVTT
Kind: captions

00:00:00.160 --> 00:00:02.550 align:start position:0%
 
hello<00:00:00.480><c> and</c><00:00:00.640><c> welcome</c>

00:00:02.550 --> 00:00:02.560 align:start position:0%
hello and welcome
 

00:00:02.560 --> 00:00:05.000 align:start position:0%
hello and welcome
to<00:00:02.800><c> Tom</c><00:00:03.000><c> &amp;</c><00:00:03.200><c> Ann</c>`)
  expect(english).toEqual([
    { start: 0.16, end: 2.55, text: 'hello and welcome' },
    { start: 2.56, end: 5, text: 'to Tom & Ann' },
  ])
})

// A line counts as a whole: "We say 你好" stays English and "OK，走吧" is Chinese. Broken English lines
// are joined with a space, Chinese ones without.
test('tells the languages of subtitles in two apart', () => {
  const { english, chinese } = readSubtitles(`1
00:00:01,000 --> 00:00:03,000
We say 你好
in Chinese.
中文里我们说
“你好”。

2
00:00:04,000 --> 00:00:05,000
OK，走吧`)
  expect(english).toEqual([{ start: 1, end: 3, text: 'We say 你好 in Chinese.' }])
  expect(chinese).toEqual([
    { start: 1, end: 3, text: '中文里我们说“你好”。' },
    { start: 4, end: 5, text: 'OK，走吧' },
  ])
})

test('takes the name of who has made English subtitles for no translation', () => {
  const lines = ['字幕制作：小明', 'It is late.', 'Go home!', 'I will.']
  const { english, chinese } = readSubtitles(
    lines.map((line, at) => `00:0${at}.000 --> 00:0${at}.900\n${line}`).join('\n\n'),
  )
  // The credit is in neither list: three English lines are left of four, and no Chinese.
  expect([english.length, chinese]).toEqual([3, []])
})

test('leaves out what nobody says, and begins a sentence with each speaker', () => {
  const lines = [
    '[UPBEAT MUSIC]',
    'ANNA: I like eggs,',
    'and why not (they are cheap)?',
    '- Do you? - Not really.',
    '(laughs)',
    '♪ La la la ♪',
    'MR. LEE: It’s 10:30 (SIGHS) already.',
  ]
  // Each line lasts one second from its own index, so an expected start tells which line a
  // sentence came from.
  const sentences = joinSubtitles(lines.map((text, at) => ({ text, start: at, end: at + 1 })))
  expect(sentences.map(({ sentence, start }) => [sentence, start])).toEqual([
    ['I like eggs, and why not (they are cheap)?', 1],
    ['Do you?', 3],
    ['Not really.', expect.closeTo(3.4, 0)],
    ['La la la', 5],
    ['It’s 10:30 already.', 6],
  ])
})
