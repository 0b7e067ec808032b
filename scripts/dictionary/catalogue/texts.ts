/*
 * Chooses between the two texts of a catalogue entry; traditional Chinese is converted from the
 * simplified, which stays if that yields nothing.
 */
import { languageOf } from '../databases/languages.ts'

type Choose = (english: string, simplified: string) => string

const toTraditional = languageOf('zh_TW').translate

export const inEnglish: Choose = (english) => english
export const inSimplified: Choose = (_, simplified) => simplified
export const inTraditional: Choose = (_, simplified) => toTraditional(simplified) ?? simplified
