import { createHash } from 'node:crypto'
import { extname } from 'node:path'
import type { PresetVoice } from '#/model/voice/VoiceTone'
import { contentOf } from '../files/FileStore'
import type { Files } from '../files/Files'
import type { Hosted } from '../hosted/Hosted'
import { pitchOf, presetVoices, usualVoice } from './voices'

/** A phone that is in a tunnel since it sent a sample makes the voice later. */
const keptMs = 7 * 24 * 60 * 60 * 1000
/** The account, and a name that begins with the pitch. */
const address = /\/voice-samples\/([\w-]+)\/((\d+)-\w+(?:\.\w+)?)$/

const folder = 'voice-samples/'

const isPreset = (voice: string): voice is PresetVoice => Object.hasOwn(presetVoices, voice)

/**
 * What learners have recorded to clone their voices, in a folder for each account. This backend can't speak like them: of
 * its own voices it takes the one that lies as high.
 */
export class VoiceSamples {
  constructor(private readonly files: Files) {}

  /**
   * Gives the place of the sample below the folder.
   *
   * @param pitch in vibrations a second; 0 when the app can't tell.
   */
  async save(accountId: string, originalName: string, bytes: Uint8Array, pitch: number): Promise<string> {
    const hash = createHash('sha256').update(bytes).digest('hex')
    const ending = /^\.\w{1,8}$/.exec(extname(originalName).toLowerCase()) ?? ''
    const place = `${accountId}/${Math.round(pitch) || 0}-${hash}${ending}`
    await this.files.put(folder + place, contentOf(bytes), { accountId })
    return place
  }

  /** Who reads when a learner has chosen this voice: the name of one of ours, or the address of a sample. */
  async findVoice(account: string, voice: string): Promise<PresetVoice> {
    if (isPreset(voice)) return voice
    const [, owner, name, pitch] = address.exec(voice) ?? []
    if (owner !== account || !Number(pitch) || !(await this.files.find(`${folder}${account}/${name}`)))
      return usualVoice
    const distance = (one: PresetVoice) => Math.abs(Math.log(pitchOf(presetVoices[one]) / Number(pitch)))
    const names = Object.keys(presetVoices).filter(isPreset)
    return names.reduce((nearest, one) => (distance(one) < distance(nearest) ? one : nearest))
  }

  /** Deletes samples whose voices are gone. */
  async removeUnused(hosted: Pick<Hosted, 'ask'>, nowMs = Date.now()) {
    for (const sample of await this.files.list(folder)) {
      if (nowMs - sample.storedAt.getTime() < keptMs) continue
      const place = sample.name.replace(folder, '')
      const ofVoice = new URLSearchParams({ audio_url: `like.*/${place}`, select: 'id', limit: '1' })
      const voices: unknown[] = await hosted.ask(`/rest/v1/user_voice_tones?${ofVoice}`)
      if (voices.length === 0) await this.files.remove([sample])
    }
  }
}
