import type { PlayedSound } from '#/model/reading/ReadingHandler'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import type { DictionaryEntry } from '#/model/words/DictionaryEntry'
import type { WordPlayerSettings } from './WordPlayerSettings'

/** Names the player among those of the phone. */
export const album = 'Words'

/**
 * What the player reads of a word, in its order: the word, its letters, its meaning, an example and what that means.
 *
 * @param entry of the word or, when it is an inflected form, of its base word.
 */
export function listWordSounds(word: string, entry: DictionaryEntry, settings: WordPlayerSettings): PlayedSound[] {
  const options = { rateMultiplier: Number(settings.speedMultiplier) }
  const item = { title: word, album }
  const phonetic = entry.word === word && entry.spokenPhonetic
  const named = { ...item, ...(phonetic && { artist: `/${phonetic}/` }) }
  const sounds: PlayedSound[] = [{ source: WordVoiceSource.fromText(word, options), item: named }]
  if (settings.spellWordEnable) sounds.push({ source: WordVoiceSource.fromSpellWord(word, options), item: named })

  const meaning = entry.getFilterDefinitionMeaning()
  if (settings.readExplainEnable && meaning) {
    const language = entry.translation ? entry.dbLanguage : 'en_US' // an untranslated entry explains in English
    sounds.push({
      source: WordVoiceSource.fromTranslation(meaning, language, options),
      item: { ...item, artist: meaning },
    })
  }

  const [example] = entry.getGlossaryExamples()
  if (settings.readSentenceEnable && example?.s) {
    const shown = { ...item, title: example.s, ...(example.t && { artist: example.t }) }
    sounds.push({ source: WordVoiceSource.fromSentence(example, options), item: shown })
    if (example.t)
      sounds.push({ source: WordVoiceSource.fromTranslation(example.t, entry.dbLanguage, options), item: shown })
  }
  return sounds
}
