import type { TextKey } from '#/i18n/AppLocalizations'

/** What the first run offers to learn English for, by the codes that the server keeps. */
export const firstRunGoals = {
  exam_score_improvement: ['Exam Score Improvement', 'IELTS, TOEFL, CET-4/6, Postgraduate Entrance Exams'],
  career_advancement: ['Career Advancement', 'Meetings, emails, business negotiations'],
  travel_abroad: ['Travel Abroad', 'Ordering food, asking directions, hotel communication'],
  daily_communication: ['Daily Communication', 'Chat and make friends with foreigners'],
  hobby_interests: ['Hobby Interests', 'Watch shows, read books, browse English content'],
} as const satisfies Record<string, readonly [title: TextKey, description: TextKey]>
