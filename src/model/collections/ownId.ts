import { generateNamedUuid } from '#/base/digests'

type Kind = 'default-word-book' | 'default-sentence-book' | 'word-book'

/**
 * The id of a book that a learner has only once, such as the default collection or the copy of a published book: whichever
 * phones make it, they make the same one.
 */
export const ownId = (kind: Kind, userId: string, publishedId?: string) =>
  generateNamedUuid(['tavrino', kind, userId, ...(publishedId ? [publishedId] : [])].join(':'))
