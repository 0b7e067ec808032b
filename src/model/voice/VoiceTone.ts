/** A voice that reads the learner's articles. */
export interface VoiceTone {
  readonly id: string
  readonly name: string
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

/** The voices of the server. */
export const VoiceTone = {
  femaleVoices,
  maleVoices,

  /** The voice of a stored choice; the usual one when there is no such voice. */
  from: (value: unknown): VoiceTone => [...femaleVoices, ...maleVoices].find(({ id }) => id === value) ?? usual,

  /** Where the voice can be heard. */
  getSampleAddress: ({ name }: VoiceTone, voiceBaseUrl: string): string => `${voiceBaseUrl}/${name}.m4a`,
}
