/*
 * Keeps the one list of models whose records are synced, and finds a model in it by name. The list
 * takes models made as SyncedModel as well as those made as PulledModel, since both fit the type
 * PulledModel. Code that holds only a name gets back the very object that the model's file
 * exports. A new model has to be entered in the list before its name can be looked up.
 */
import { GlossaryBook } from './models/GlossaryBook'
import { GlossaryBookCategory } from './models/GlossaryBookCategory'
import { GlossaryWordOptions } from './models/GlossaryWordOptions'
import { UserGlossaryBook } from './models/UserGlossaryBook'
import { UserGlossaryBookWord } from './models/UserGlossaryBookWord'
import { UserLearningSummary } from './models/UserLearningSummary'
import { UserSentenceBook } from './models/UserSentenceBook'
import { UserSentenceBookSentence } from './models/UserSentenceBookSentence'
import { UserVoiceTone } from './models/UserVoiceTone'
import { UserWordLearningCompletionLog } from './models/UserWordLearningCompletionLog'
import { UserWordLearningLog } from './models/UserWordLearningLog'
import { UserWordLearningStatus } from './models/UserWordLearningStatus'
import { WordAssessmentItem } from './models/WordAssessmentItem'
import { WordAssessmentSession } from './models/WordAssessmentSession'
import type { PulledModel } from './SyncedModel'

/** All kinds of records that lie on this device and in the hosted backend. */
export const syncedModels: readonly PulledModel[] = [
  GlossaryBookCategory,
  GlossaryBook,
  GlossaryWordOptions,
  UserGlossaryBook,
  UserGlossaryBookWord,
  UserWordLearningStatus,
  UserWordLearningLog,
  UserWordLearningCompletionLog,
  UserLearningSummary,
  WordAssessmentSession,
  WordAssessmentItem,
  UserSentenceBook,
  UserSentenceBookSentence,
  UserVoiceTone,
]

/** Between the page and its databases a model goes by its name. */
export function modelOf(name: string): PulledModel {
  // The first match wins, so names have to be unique: a second model with the same name would
  // never be found.
  const model = syncedModels.find((model) => model.name === name)
  // An unknown name throws instead of giving undefined, so callers can use the answer without a
  // check.
  if (!model) throw new TypeError(`There is no model ${name}`)
  return model
}
