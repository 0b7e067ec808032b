export const isEnglishWord = (text: string) => /[a-zA-Z]/.test(text)

/** Leaves letters, digits, apostrophes and hyphens. */
export const extractEnglishWord = (text: string) => text.replace(/[^a-zA-Z0-9'-]/g, '')

/** Leaves what English words are written with, and the white space between them: "don't!" becomes "dont". */
export const stripPunctuation = (text: string) => text.trim().replace(/[^\w\s]/g, '')

/** The form in which a word of a text is compared with a stored one. */
export const normalizeWordForMatch = (text: string) => stripPunctuation(text).toLowerCase()
