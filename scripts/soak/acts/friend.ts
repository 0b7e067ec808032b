/*
 * Lends the phone to a friend for one sentence, and then checks that nothing has crossed between
 * the two accounts. `find` returns `lent …` for what is where it belongs, and for the rest names
 * that `do` never hands over: `given away: …` and `taken over: …`.
 */
import type { Acts } from './Act'
import { keepSentence } from './sentences'

/** What only its owner has any business with. */
const tables = [
  'user_glossary_book_words',
  'user_word_learning_log',
  'typing_practice_records',
  'word_assessment_items',
  'sentence_dictation_records',
  'user_voice_tones',
]

export const friend: Acts = {
  lend: {
    /** A friend signs in on the learner's phone, keeps a sentence and gives it back. */
    async do(phone) {
      const { trial } = phone
      await phone.lend(trial.friend)
      const sentence = `Mine is sentence ${trial.diary.next('lent')}.`
      await keepSentence(phone, sentence, [`lent ${sentence}`])
      await phone.takeBack()
    },
    async find({ learner, friend }) {
      const sentencesOf = async (userId?: string) =>
        (await learner.rows('user_sentence_book_sentences', userId)).map(({ sentence }) => String(sentence))
      const isHis = (sentence: string) => sentence.startsWith('Mine')
      // The friend does nothing here but keep a sentence, so a single row of his in these tables
      // is reported.
      const others = await Promise.all(tables.map((table) => learner.rows(table, friend.userId)))
      const own = await sentencesOf(friend.userId)
      // `Mine is sentence 2.` becomes `lent …` among the friend's sentences, but `taken over: …`
      // among the learner's.
      return [
        ...own.map((sentence) => (isHis(sentence) ? `lent ${sentence}` : `given away: ${sentence}`)),
        ...(await sentencesOf()).filter(isHis).map((sentence) => `taken over: ${sentence}`),
        ...others.flat().map((row) => `given away: ${JSON.stringify(row)}`),
      ]
    },
  },
}
