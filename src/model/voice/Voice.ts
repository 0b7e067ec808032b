import { generateMd5 } from '#/base/digests'
import { documents, generateCacheFilePath } from '#/platform/cachePaths'
import type { VoiceSource } from './VoiceSource'

/** A source with everything settled that it left to the learner or the server. */
export interface Voice extends VoiceSource {
  readonly language: string
  readonly gender: 'female' | 'male'
  readonly rateMultiplier: number
  /** The revision of the server's speech: another one sounds better, or differs at least. */
  readonly ttsVersion: string
}

/** Every text that the server has spoken as a file has a folder of its own below this one. */
const createdSpeech = 'ttsVoiceCache/word-voice-create-v1'

/** What tells two created files apart. */
export function voiceCacheIdentity({ routePolicy, content, language, gender, rateMultiplier }: Voice): string {
  const rate = Number.isInteger(rateMultiplier) ? rateMultiplier.toFixed(1) : rateMultiplier
  return `route-policy-v1:${routePolicy}:${content}:${language}:${gender}:${rate}`
}

/** The folder of a created text: one below for each revision, and "active.json", which names the newest file. */
export const voiceCacheFolder = (voice: Voice): string =>
  `${documents}/${createdSpeech}/${generateMd5(voiceCacheIdentity(voice))}`

/** Where the sound of a voice is kept. */
export function voiceCacheFilePath(voice: Voice): string {
  const { content, routePolicy, language, gender, ttsVersion } = voice
  if (routePolicy === 'direct') {
    const [ending = '.mp3'] = /\.\w+$/.exec(content.replace(/[?#].*/, '')) ?? []
    return `${documents}/voiceCache/${generateMd5(content)}${ending}`
  }
  const revision = /^[\w-]*$/.test(ttsVersion) ? ttsVersion : generateMd5(ttsVersion)
  const cacheDirectory =
    routePolicy === 'stream'
      ? `ttsVoiceCache/${revision}`
      : `${createdSpeech}/${generateMd5(voiceCacheIdentity(voice))}/artifacts/${revision || 'unversioned'}`
  return generateCacheFilePath(`${language}${gender}_${content}.mp3`, { cacheDirectory })
}
