import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs'
import { extname, join } from 'node:path'
import type { PresetVoice } from '#/model/voice/VoiceTone'
import type { Hosted } from '../hosted/Hosted'
import { replaceFile } from '../replaceFile'
import { pitchOf, presetVoices, usualVoice } from './voices'

/** A phone that is in a tunnel since it sent a sample makes the voice later. */
const keptMs = 7 * 24 * 60 * 60 * 1000
/** The account, and a name that begins with the pitch. */
const address = /\/voice-samples\/([\w-]+)\/((\d+)-\w+(?:\.\w+)?)$/

const isPreset = (voice: string): voice is PresetVoice => Object.hasOwn(presetVoices, voice)

/**
 * What learners have recorded to clone their voices, in a folder for each account. This backend can't speak like them: of
 * its own voices it takes the one that lies as high.
 */
export class VoiceSamples {
  constructor(readonly folder: string) {
    mkdirSync(folder, { recursive: true })
  }

  /**
   * Gives the place of the sample below the folder.
   *
   * @param pitch in vibrations a second; 0 when the app can't tell.
   */
  save(account: string, originalName: string, bytes: Uint8Array, pitch: number): string {
    const hash = createHash('sha256').update(bytes).digest('hex')
    const name = `${Math.round(pitch) || 0}-${hash}${/^\.\w{1,8}$/.exec(extname(originalName).toLowerCase()) ?? ''}`
    mkdirSync(join(this.folder, account), { recursive: true })
    replaceFile(join(this.folder, account, name), bytes)
    return `${account}/${name}`
  }

  /** Who reads when a learner has chosen this voice: the name of one of ours, or the address of a sample. */
  findVoice(account: string, voice: string): PresetVoice {
    if (isPreset(voice)) return voice
    const [, owner, name = '', pitch] = address.exec(voice) ?? []
    if (owner !== account || !existsSync(join(this.folder, account, name)) || !Number(pitch)) return usualVoice
    const distance = (one: PresetVoice) => Math.abs(Math.log(pitchOf(presetVoices[one]) / Number(pitch)))
    const names = Object.keys(presetVoices).filter(isPreset)
    return names.reduce((nearest, one) => (distance(one) < distance(nearest) ? one : nearest))
  }

  /** All that an account had. */
  forget(account: string) {
    rmSync(join(this.folder, account), { recursive: true, force: true })
  }

  /** Deletes samples whose voices are gone. */
  async removeUnused(hosted: Pick<Hosted, 'ask'>, nowMs = Date.now()) {
    for (const account of readdirSync(this.folder))
      for (const name of readdirSync(join(this.folder, account))) {
        const file = join(this.folder, account, name)
        if (nowMs - statSync(file).mtimeMs < keptMs) continue
        const ofVoice = new URLSearchParams({ audio_url: `like.*/${account}/${name}`, select: 'id', limit: '1' })
        const voices: unknown[] = await hosted.ask(`/rest/v1/user_voice_tones?${ofVoice}`)
        if (voices.length === 0) rmSync(file, { force: true })
      }
  }
}
