/** A voice that reads the learner's articles. */
export interface VoiceTone {
  readonly id: string
  readonly name: string
  /** The sample that the learner has cloned it from. The server's own voices have none. */
  readonly url?: string
}

const women = ['Abigail', 'Alice', 'Cora', 'Elena', 'Emily', 'Gianna', 'Jade', 'Layla', 'Olivia', 'Sarah'] as const
const men = [
  'Adam',
  'Adrian',
  'Alexander',
  'Austin',
  'Axel',
  'Connor',
  'Eli',
  'Everett',
  'Gabriel',
  'Henry',
  'Ian',
  'Jeremiah',
  'Jordan',
  'Julian',
  'Leonardo',
  'Michael',
  'Miles',
  'Robert',
  'Ryan',
  'Taylor',
  'Thomas',
] as const

export type PresetVoice = (typeof women | typeof men)[number]

const toTone = (name: PresetVoice): VoiceTone => ({ id: name, name })
const femaleVoices = women.map(toTone)
const maleVoices = men.map(toTone)
const usual = toTone('Abigail')

export const VoiceTone = {
  /** The voices of the server. */
  femaleVoices,
  maleVoices,
  /** Reads for whoever hasn't chosen, or whose choice is gone. */
  usual,

  /** The voice of a stored choice; the usual one when there is no such voice. */
  from: (value: unknown, userVoices: readonly VoiceTone[]): VoiceTone =>
    userVoices.find(({ url }) => url === value) ??
    [...userVoices, ...femaleVoices, ...maleVoices].find(({ id }) => id === value) ??
    usual,

  /** How a choice is stored, and how the server is told of it. */
  valueOf: ({ id, url }: VoiceTone): string => url ?? id,

  /** Where the voice can be heard. */
  getSampleAddress: ({ name, url }: VoiceTone, voiceBaseUrl: string): string => url ?? `${voiceBaseUrl}/${name}.m4a`,
}
