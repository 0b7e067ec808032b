import type { TextKey } from '#/i18n/AppLocalizations'
import type { CEFRLevel } from './CEFRLevel'

/** What the first run offers to learn English for, by the codes that the server keeps. */
export const firstRunGoals = {
  exam_score_improvement: ['Exam Score Improvement', 'IELTS, TOEFL, CET-4/6, Postgraduate Entrance Exams'],
  career_advancement: ['Career Advancement', 'Meetings, emails, business negotiations'],
  travel_abroad: ['Travel Abroad', 'Ordering food, asking directions, hotel communication'],
  daily_communication: ['Daily Communication', 'Chat and make friends with foreigners'],
  hobby_interests: ['Hobby Interests', 'Watch shows, read books, browse English content'],
} as const satisfies Record<string, readonly [title: TextKey, description: TextKey]>

export const examGoal = 'exam_score_improvement' satisfies keyof typeof firstRunGoals

/** The exams for which the server has word books, by the codes that it knows. */
export const exams = {
  zhongkao: 'exam.Zhongkao',
  gaokao: 'exam.Gaokao',
  'cet-4': 'exam.CET-4',
  'cet-6': 'exam.CET-6',
  kaoyan: 'exam.Kaoyan',
  ielts: 'exam.IELTS',
  toefl: 'exam.TOEFL',
  gre: 'exam.GRE',
} as const satisfies Record<string, TextKey>
export type Exam = keyof typeof exams

/** The exam that most learners of a level have before them. */
export const usualExams: Readonly<Record<CEFRLevel, Exam>> = {
  A1: 'zhongkao',
  A2: 'gaokao',
  B1: 'cet-4',
  B2: 'cet-6',
  C1: 'ielts',
  C2: 'gre',
}
