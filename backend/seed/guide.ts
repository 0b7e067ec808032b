import { exams } from '#/model/profile/learningGoals'

/** The word book with which learners of a level begin. */
const starterBooks: Readonly<Record<string, string>> = {
  A1: 'first-steps-a1',
  A2: 'getting-around-a2',
  B1: 'on-your-own-b1',
  B2: 'with-confidence-b2',
  C1: 'academic-words',
  C2: 'academic-words',
}

/** The dictionary languages for which the books are described; all others read English. */
const languages = ['zh_CN', 'zh_TW', 'ja']

/** The id of a published book: that of the exam, if the learner has one and reads Chinese, else that of the level. */
export function starterBook(level: string | null, language = '', exam = ''): string | null {
  if (Object.hasOwn(exams, exam) && language.startsWith('zh')) return `${exam}-${language}`
  const name = starterBooks[level ?? '']
  return name ? `${name}-${languages.includes(language) ? language : 'en_US'}` : null
}

/** The tabs of a new learner's home page. */
export const defaultTabOrder = ['glossary', 'dictionary', 'study', 'mine']
