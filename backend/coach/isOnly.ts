/** Matches a message that says nothing but these words, whatever signs stand round them. Chinese counts as words. */
export const isOnly = (words: string) => new RegExp(`^[^\\p{L}\\p{N}]*(?:${words})[^\\p{L}\\p{N}]*$`, 'iu')
