import type { PresetVoice } from '#/model/voice/VoiceTone'

export interface Voice {
  /** The speaker that it is made from. */
  readonly name: 'slt' | 'awb' | 'rms' | 'kal16'
  /** Above 1 it is that of a smaller mouth: all of the sound lies higher. */
  readonly size: number
  /** Vibrations a second, for speakers who can change them: slt and awb. */
  readonly pitch?: number
  /** 1 is the speaker's own. */
  readonly tempo?: number
}

/** Those that read articles, by their names. */
export const presetVoices: Readonly<Record<PresetVoice, Voice>> = {
  Abigail: { name: 'slt', size: 1, pitch: 175 },
  Alice: { name: 'slt', size: 1.1, pitch: 215 },
  Cora: { name: 'slt', size: 0.92, pitch: 155, tempo: 0.92 },
  Elena: { name: 'awb', size: 1.14, pitch: 195 },
  Emily: { name: 'slt', size: 1.16, pitch: 245, tempo: 1.08 },
  Gianna: { name: 'awb', size: 1.2, pitch: 230, tempo: 1.06 },
  Jade: { name: 'slt', size: 0.94, pitch: 195, tempo: 1.05 },
  Layla: { name: 'awb', size: 1.08, pitch: 172, tempo: 0.92 },
  Olivia: { name: 'slt', size: 1.06, pitch: 190, tempo: 0.88 },
  Sarah: { name: 'awb', size: 1.13, pitch: 215, tempo: 0.9 },

  Adam: { name: 'rms', size: 1 },
  Adrian: { name: 'awb', size: 1, pitch: 127 },
  Alexander: { name: 'rms', size: 0.88, tempo: 0.92 },
  Austin: { name: 'slt', size: 0.84, pitch: 133 },
  Axel: { name: 'awb', size: 1.08, pitch: 150, tempo: 1.1 },
  Connor: { name: 'awb', size: 0.92, pitch: 105 },
  Eli: { name: 'rms', size: 1.12, tempo: 1.06 },
  Everett: { name: 'awb', size: 0.86, pitch: 88, tempo: 0.9 },
  Gabriel: { name: 'slt', size: 0.8, pitch: 110, tempo: 0.87 },
  Henry: { name: 'kal16', size: 1 },
  Ian: { name: 'awb', size: 0.96, pitch: 143 },
  Jeremiah: { name: 'kal16', size: 0.88, tempo: 0.9 },
  Jordan: { name: 'slt', size: 0.88, pitch: 142, tempo: 1.08 },
  Julian: { name: 'awb', size: 1.04, pitch: 114, tempo: 0.95 },
  Leonardo: { name: 'rms', size: 0.94, tempo: 1.08 },
  Michael: { name: 'awb', size: 0.94, pitch: 118, tempo: 1.08 },
  Miles: { name: 'rms', size: 1.06, tempo: 0.9 },
  Robert: { name: 'slt', size: 0.82, pitch: 94, tempo: 0.9 },
  Ryan: { name: 'kal16', size: 1.12, tempo: 1.06 },
  Taylor: { name: 'slt', size: 0.9, pitch: 158 },
  Thomas: { name: 'awb', size: 0.87, pitch: 127, tempo: 0.95 },
}

export const usualVoice = 'Abigail' satisfies PresetVoice

/** Of those whose pitch is always their own. */
const ownPitch = { rms: 104, kal16: 92, slt: 175, awb: 125 }

/** How many vibrations a second are heard. */
export const pitchOf = ({ name, size, pitch }: Voice): number => pitch ?? ownPitch[name] * size

/** All that the backend can speak with. */
export const voices = {
  'American woman': { name: 'slt', size: 1 },
  'American man': { name: 'rms', size: 1 },
  // There is only a man from Britain, so he lends her his accent.
  'British woman': { name: 'awb', size: 1.12, pitch: 213 },
  'British man': { name: 'awb', size: 1 },
  ...presetVoices,
} satisfies Record<string, Voice>
