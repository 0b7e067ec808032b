import { FakeClock } from '#/base/Clock'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import type { Phone } from '#/data/synced/testing'
import { GlossaryBookRepository } from '#/model/books/GlossaryBookRepository'
import type { SystemBookWords } from '#/model/books/SystemBookWords'
import { UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import type { Learner } from '#/model/profile/Learner'
import { LearningReminder } from '#/model/reminders/LearningReminder'
import { StudySettingsGuideService } from '#/model/settings/StudySettingsGuideService'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import { FakePreferences } from '#/platform/Preferences'
import { FakeReminders } from '#/platform/Reminders'
import { CurrentBook } from './CurrentBook'
import { FinishedDays } from './FinishedDays'
import { LearningDay } from './LearningDay'
import { LearningEvents } from './LearningEvents'
import { UserWordLearningRepository } from './UserWordLearningRepository'
import { WeeklyCheckins } from './WeeklyCheckins'
import { WordAnswers } from './WordAnswers'

/** The learner has collections only. */
const systemWords = {
  fetchSystemGlossaryBookWordsIfNeeded: async () => false,
  findWords: async () => [],
} as unknown as SystemBookWords

/** All that an app on this phone has for learning. What two starts of the same app share is handed over. */
export function openLearning(
  { repository, supabase, outboxes }: Phone,
  preferences = new FakePreferences(),
  now = Date.now(), // the backend has a clock of its own
) {
  const clock = new FakeClock(now)
  const events = new LearningEvents()
  const catalogue = new GlossaryBookRepository(repository, { dbLanguage: 'zh_CN' })
  const ownBooks = new UserGlossaryBookRepository(repository, catalogue, systemWords, clock)
  const procedures = new SupabaseDataSource(supabase)
  const answers = new WordAnswers(repository, procedures, outboxes)
  const progress = new UserWordLearningRepository(repository, procedures, answers, clock, preferences)
  const guide = new StudySettingsGuideService(preferences, {
    state: { supabaseUserId: progress.userId } as Learner['state'],
  })
  const books = new CurrentBook(ownBooks, progress, preferences, guide, events)
  const finishedDays = new FinishedDays(progress, outboxes, events, clock)
  const learner = { subscribe: () => () => {} }
  const checkins = new WeeklyCheckins({ repository: progress, finishedDays, learner, events, clock })
  const settings = new StudySettingsService(preferences, clock)
  const reminders = new FakeReminders()
  const reminder = new LearningReminder(reminders, settings, preferences)
  const learning = new LearningDay({
    ...{ books, ownBooks, answers, settings, finishedDays, events, clock },
    repository: progress,
    reminder,
    random: () => 0.999, // leaves every order as it is
    getWordFrequencies: async () => new Map(),
  })
  return {
    learning,
    checkins,
    clock,
    preferences,
    guide,
    books,
    ownBooks,
    answers,
    progress,
    finishedDays,
    reminder,
    reminders,
  }
}
