/*
 * Checks how saved settings are read back, carried over and hidden while the mode is off, and that
 * covers replace each other. The tests share one store and one set of files, so what a test saves
 * stays until `open` is given a new record. Calling `open` without one acts as a restart.
 */
import { expect, test } from 'vitest'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import { defaultConfig, RecordingUiModeSettings, type UiConfig } from './RecordingUiModeSettings'

const key = 'recording_ui_mode_settings'
const preferences = new FakePreferences()
const files = new FakeFiles()

/** The app starts, and the mode is turned on. */
function open(stored?: unknown) {
  if (stored !== undefined) preferences.set(key, JSON.stringify(stored))
  const settings = new RecordingUiModeSettings(preferences, files)
  settings.setEnabled(true)
  return settings
}

const paddingsOf = ({ paddingLeft, paddingTop, paddingRight, paddingBottom }: UiConfig) => [
  paddingLeft,
  paddingTop,
  paddingRight,
  paddingBottom,
]
const paddings = { paddingLeft: 10, paddingTop: 10, paddingRight: 10, paddingBottom: 20 }

// The paddings 10, 10, 10, 20 without a `version` become 0, 10, 0, 0: the top stays. With 15 at
// the bottom the match fails, so nothing changes. The unreadable record gives the defaults, which
// happen to be the same four numbers.
test.each([
  ['the former margin goes', paddings, [0, 10, 0, 0]],
  ['another one stays', { ...paddings, paddingBottom: 15 }, [10, 10, 10, 15]],
  ['what can’t be read counts as never saved', { ...paddings, paddingTop: 'wide' }, [0, 10, 0, 0]],
])('of settings saved by an older app, %s', (_, stored, expected) => {
  expect(paddingsOf(open(stored).state.config)).toEqual(expected)
})

test('paddings that the learner chooses stay, also when they equal the former margin', () => {
  open(paddings).updateConfigItem(paddings)
  // No record is passed, so this reads what the line above saved.
  expect(paddingsOf(open().state.config)).toEqual([10, 10, 10, 20])
})

test('an article looks as always until the mode is turned on, and the choices outlast that', () => {
  const settings = open({ fontSize: 20 })
  settings.setEnabled(false)
  expect(settings.state.config).toEqual(defaultConfig)
  settings.setEnabled(true)
  expect(settings.state.config.fontSize).toBe(20)
  expect(new RecordingUiModeSettings(preferences, files).state.isEnabled).toBe(false)
})

test('a new cover takes the place of the former one on the phone', async () => {
  const settings = open({})
  await settings.setCoverImage(new Blob(['first']))
  await settings.setCoverImage(new Blob(['second']))
  expect([...files.files.keys()]).toEqual([open().state.config.coverImagePath])
  await settings.setCoverImage()
  expect([files.files.size, settings.state.config.coverImagePath]).toEqual([0, ''])
})
