/*
 * Checks which letters the typing settings hide from the learner, and that a choice made once is
 * found again in the preferences. Settings are built over fake preferences, and a second object
 * over the same preferences shows what was really stored. Both kinds of dictation settings are
 * seen through one helper that draws hidden letters as underscores. Those for sentences take one
 * step more: until a text is prepared, its words are hidden whatever the mode.
 */
import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { SentenceDictationSettings } from './SentenceDictationSettings'
import { type DictationMode, TypingDictationSettings } from './TypingDictationSettings'
import { TypingDisplaySettings } from './TypingDisplaySettings'
import type { TypingHideStrategy } from './TypingHideStrategy'

/**
 * The strategy gets the position and the whole text besides the character, since its answer may
 * depend on the place in a word.
 */
const hide = (settings: TypingHideStrategy, text: string) =>
  text.replaceAll(/./g, (character, at) => (settings.shouldHideCharacter(character, at, text) ? '_' : character))

// In "e-mail" the vowels e, a and i go, while m, l and the hyphen stay. In "Why not" the y counts
// as a consonant and capitals are hidden like small letters, so that one o remains.
test.each<[DictationMode, string, string]>([
  ['hide_all', "don't", "___'_"],
  ['hide_vowels', 'e-mail', '_-m__l'],
  ['hide_consonants', 'Why not', '___ _o_'],
  ['hide_all', 'café 2027', '___é 2027'],
])('%s hides only letters from A to Z: %s', (mode, text, hidden) => {
  const preferences = new FakePreferences({ typing_dictation_mode: mode })
  // A stored mode alone hides nothing: dictation is off until it is enabled.
  expect(hide(new TypingDictationSettings(preferences), text)).toBe(text)
  expect(hide(new TypingDictationSettings(preferences, { dictationEnabled: true }), text)).toBe(hidden)
})

test('a random half of a word is always the same one', () => {
  const settings = new TypingDictationSettings(new FakePreferences(), { dictationEnabled: true, mode: 'hide_random' })
  // Which half is hidden is left open, but hidden and shown letters must take turns.
  expect(['_s_s', 's_s_']).toContain(hide(settings, 'ssss'))
  expect(hide(settings, 'pronunciation')).toBe(hide(settings, 'pronunciation'))
  expect(hide(settings, 'pronunciation').replaceAll(/[^_]/g, '').length).toBeGreaterThan(3)
})

test('the choice of the learner is kept, a mode of another version hides all', () => {
  const preferences = new FakePreferences({ typing_dictation_mode: 'hide_everything' })
  const settings = new TypingDictationSettings(preferences)
  expect(settings.state).toEqual({ dictationEnabled: false, mode: 'hide_all', longPressHintEnabled: true })
  settings.setDictationMode('hide_vowels')
  settings.setDictationEnabled(true)
  settings.setLongPressHintEnabled(false)
  // The new object reads what the three setters wrote, and nothing is awaited in between, so they
  // must have stored it by the time they return.
  expect(new TypingDictationSettings(preferences).state).toEqual(settings.state)
  // The stored mode is "hide_vowels" by now, which would give "c_t": this way of making settings
  // does not follow it.
  expect(hide(TypingDictationSettings.enabled(preferences), 'cat')).toBe('___')
})

test('a style of letters that this version does not know is the normal one', () => {
  const preferences = new FakePreferences({ typing_display_style: '5' })
  const settings = new TypingDisplaySettings(preferences)
  expect(settings.displayStyle).toBe('normal')
  settings.setDisplayStyle('cursor')
  expect(new TypingDisplaySettings(preferences).displayStyle).toBe('cursor')
})

const frequencies = new Map([
  ['the', 900],
  ['cat', 50],
  ['sat', 50],
])
const sentence = "The cat sat, didn't it? 2027"

function startSentences(mode: string) {
  const preferences = new FakePreferences({ sentence_dictation_mode: mode })
  const asked: (readonly string[])[] = []
  const settings = new SentenceDictationSettings(preferences, async (words) => {
    asked.push(words)
    return frequencies
  })
  return { settings, asked }
}

// The row of low frequency also shows that "The" is found under "the": taken as unknown, it would
// be hidden instead of "cat". The number is no word and stays in sight.
test.each([
  // Unknown words are rare. Of five words three are hidden; of equally common ones the first.
  ['sentence_hide_low_frequency', "The ___ sat, ____'_ __? 2027"],
  ['sentence_hide_high_frequency', "___ ___ ___, didn't it? 2027"],
  ['sentence_hide_all', "___ ___ ___, ____'_ __? 2027"],
])('%s', async (mode, hidden) => {
  const { settings, asked } = startSentences(mode)
  // Before the frequencies are there, each mode hides all words, so that no word is shown first
  // and hidden later.
  expect(hide(settings, sentence)).toBe("___ ___ ___, ____'_ __? 2027")
  await settings.prepareForText(sentence)
  expect(hide(settings, sentence)).toBe(hidden)
  // Hiding everything needs no frequencies, so nobody is asked. The other modes ask once, for the
  // words as they are written.
  expect(asked).toEqual(mode === 'sentence_hide_all' ? [] : [['The', 'cat', 'sat', "didn't", 'it']])
})

test('another mode hides other words at once, and random ones stay the same', async () => {
  const { settings } = startSentences('sentence_hide_low_frequency')
  await settings.prepareForText(sentence)
  settings.setDictationMode('sentence_hide_random')
  const hidden = hide(settings, sentence)
  expect(hidden.split(' ').filter((word) => word.includes('_'))).toHaveLength(3)
  settings.setDictationMode('sentence_hide_high_frequency')
  // No second preparation is needed here: the frequencies of the first one still serve after a
  // change of mode.
  expect(hide(settings, sentence)).toBe("___ ___ ___, didn't it? 2027")
  settings.setDictationMode('sentence_hide_random')
  expect(hide(settings, sentence)).toBe(hidden)
  expect(hide(settings, 'Café')).toBe('___é') // nobody has to type it
})
