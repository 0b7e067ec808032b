import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { getDayOfYear, isCurrentWeek, isToday, isYesterday } from './calendar'
import { formatDate, formatDuration } from './formatDate'
import { getChatTimeStr, getEasyTimeByDateStr } from './friendlyTime'
import { getDateTimeFormUTCDateTime, getUTCDateTime } from './serverTime'

test.each([
  ['yyyy-MM-dd HH:mm:ss', '2024-03-05 09:07:03'],
  ['yy/M/d H:m:s', '24/3/5 9:7:3'],
])('writes a date as %s', (pattern, text) => {
  expect(formatDate(new Date(2024, 2, 5, 9, 7, 3), pattern)).toBe(text)
})

test.each([
  [5_999, '00:05'],
  [3_599_000, '59:59'],
  [3_900_000, '1:05:00'],
  [undefined, '00:00'],
  [Number.NaN, '00:00'],
  [-20, '00:00'],
])('writes a length of %s ms as %s', (durationMs, text) => {
  expect(formatDuration(durationMs)).toBe(text)
})

// In New York the clocks went forward on 10 March 2024 and back on 3 November.
describe.each(['Asia/Shanghai', 'America/New_York'])('in %s', (zone) => {
  const at = (text: string) => new Date(text).getTime() // local time

  beforeEach(() => void vi.stubEnv('TZ', zone))
  afterEach(() => void vi.unstubAllEnvs())

  test('the zone is the one that is tested', () => {
    expect(Intl.DateTimeFormat().resolvedOptions().timeZone).toBe(zone)
    expect(new Date(2024, 5, 1).getTimezoneOffset()).toBe(zone === 'Asia/Shanghai' ? -480 : 240)
  })

  test('counts the days of a year', () => {
    expect([new Date(2023, 2, 1), new Date(2024, 2, 1), new Date(2024, 11, 31)].map(getDayOfYear)).toEqual([
      60, 61, 366,
    ])
  })

  test.each([
    ['2024-02-29T23:59', '2024-03-01T00:01', true],
    ['2023-12-31T12:00', '2024-01-01T12:00', true],
    ['2024-03-09T00:00', '2024-03-10T23:59', true],
    ['2024-11-02T00:00', '2024-11-03T23:59', true],
    ['2024-11-03T00:00', '2024-11-03T23:59', false],
    ['2023-03-01T12:00', '2024-03-02T12:00', false],
  ])('%s is the day before %s: %s', (first, second, answer) => {
    expect(isYesterday(new Date(first), new Date(second))).toBe(answer)
  })

  test.each([
    ['Monday morning seen on Sunday', '2024-03-04T08:00', '2024-03-10T23:59', true],
    ['Sunday seen on Monday', '2024-03-10T23:59', '2024-03-11T00:01', false],
    ['Monday seen on Tuesday a week later', '2024-03-04T23:59', '2024-03-12T00:01', false],
    ['the same weekday a week ago', '2024-03-04T08:00', '2024-03-11T08:00', false],
  ])('%s is in the current week: %s, %s, %s', (_, time, now, answer) => {
    expect(isCurrentWeek(at(time), at(now))).toBe(answer)
  })

  test('no time is neither today nor this week', () => {
    expect([isToday(0, 0), isToday(undefined, 0), isCurrentWeek(0, 0)]).toEqual([false, false, false])
  })

  test.each([
    ['2024-03-13T00:10', 'Today', '00:10'],
    ['2024-03-12T23:50', 'Yesterday', 'yesterday 23:50'],
    ['2024-03-11T08:00', 'Monday', 'Monday 08:00'],
    ['2024-03-10', '03-10', '03-10 00:00'],
    ['2023-12-31 10:00:00', '2023-12-31', '2023-12-31 10:00'],
    ['', '', ''],
  ])('on 13 March 2024 "%s" reads "%s" in a list and "%s" in a chat', (text, inList, inChat) => {
    const reader = { nowMs: at('2024-03-13T12:00'), localeCode: 'en' }
    expect(getEasyTimeByDateStr(text, reader)).toBe(inList)
    expect(getChatTimeStr(text, reader)).toBe(inChat)
  })

  test('reads times of the server as UTC', () => {
    const reader = { nowMs: at('2024-03-13T12:00'), localeCode: 'en', showsTime: true }
    const text = new Date(2024, 2, 13, 9, 30).toISOString()
    expect(getEasyTimeByDateStr(text, reader)).toBe('09:30')
    expect(getDateTimeFormUTCDateTime(text, 'MM-dd HH:mm')).toBe('03-13 09:30')
  })
})

test('a time of the server that is none fails, and one that is local stays', () => {
  expect(() => getUTCDateTime('2024-03-13 09:30')).toThrow(RangeError)
  expect(() => getChatTimeStr('soon', { nowMs: 0, localeCode: 'en' })).toThrow('not a date and time: "soon"')
  expect(getDateTimeFormUTCDateTime('2024-03-13 09:30')).toBe('2024-03-13 09:30')
})

const otherLanguages = 'zh_CN zh_TW es ja de fr pt it ko ar hi ru uk fa nl pl tr th id vi sv he'.split(' ')

test('every language of the interface has its own words for the days', () => {
  const nowMs = new Date(2024, 2, 13).getTime()
  const words = (localeCode: string) =>
    ['2024-03-13', '2024-03-12', '2024-03-11'].map((text) => getEasyTimeByDateStr(text, { nowMs, localeCode })).join()
  expect(words('zh_CN')).toBe('今天,昨天,星期一')
  expect(words('de')).toBe('Heute,Gestern,Montag')
  expect(otherLanguages.map(words)).not.toContain(words('en'))
})
