import model from 'wink-eng-lite-web-model'
import winkNLP from 'wink-nlp'

const nlp = winkNLP(model, ['sbd', 'pos'])

/** By the names of Universal Dependencies. */
export type Kind =
  | 'ADJ'
  | 'ADP'
  | 'ADV'
  | 'AUX'
  | 'CCONJ'
  | 'DET'
  | 'INTJ'
  | 'NOUN'
  | 'NUM'
  | 'PART'
  | 'PRON'
  | 'PROPN'
  | 'PUNCT'
  | 'SCONJ'
  | 'SYM'
  | 'VERB'
  | 'X'

export interface Word {
  readonly text: string
  /** In small letters. */
  readonly normal: string
  /** "See" for "saw", if it is a verb here. */
  readonly base: string
  /** A guess, right in 19 of 20 words. */
  readonly kind: Kind
}

/**
 * The same text, in which dots stand for each word that is none, such as a very long address: for one of some thousand letters
 * the model takes hours. Everything keeps its place, also the sign at its end.
 */
export const withoutGiants = (text: string): string =>
  text.replace(/\S{99,}(?=\S)/g, (giant) => '…'.repeat(giant.length))

/** The words and signs of a sentence. A contraction is two: "did" and "n't". */
export function readWords(sentence: string): readonly Word[] {
  const tokens = nlp
    .readDoc(
      withoutGiants(sentence)
        .replaceAll('’', "'")
        .replace(/\bI'm\b/gi, "I 'm"),
    )
    .tokens() // which is one to it
  const { value, pos, lemma } = nlp.its
  const [kinds, bases] = [tokens.out(pos), tokens.out(lemma as typeof value)]
  return tokens.out(value).map((text, at) => {
    // "Ben and Rose read": a name, where the model sees somebody rise.
    const isName = at > 0 && kinds[at - 1] !== 'PUNCT' && /^[A-Z][a-z]/.test(text) && kinds[at] === 'VERB'
    const normal = text.toLowerCase()
    return { text, normal, base: bases[at] ?? normal, kind: isName ? 'PROPN' : (kinds[at] as Kind) }
  })
}

/** The sentences of a text without giants, cut after whatever may end one: "Why?" asks Mia. */
export const cutSentences = (text: string): readonly string[] => nlp.readDoc(text).sentences().out()
