import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const DataStoragePage = lazyPage(() => import('./DataStoragePage'), 'DataStoragePage')
const EnglishLevelPage = lazyPage(() => import('./EnglishLevelPage'), 'EnglishLevelPage')
const LanguagePage = lazyPage(() => import('./LanguagePage'), 'LanguagePage')
const LearningGoalsPage = lazyPage(() => import('./LearningGoalsPage'), 'LearningGoalsPage')
const ThemeSettingsPage = lazyPage(() => import('./ThemeSettingsPage'), 'ThemeSettingsPage')
const PronunciationSettingsPage = lazyPage(() => import('./PronunciationSettingsPage'), 'PronunciationSettingsPage')
const ThirdPartyLibrariesPage = lazyPage(() => import('./ThirdPartyLibrariesPage'), 'ThirdPartyLibrariesPage')
const VoiceClonePage = lazyPage(() => import('./VoiceClonePage'), 'VoiceClonePage')

export const settingsRoutes: Routes = {
  '/language': () => createElement(LanguagePage),
  '/settings/english-level': () => createElement(EnglishLevelPage),
  '/settings/learning-goals': () => createElement(LearningGoalsPage),
  '/settings/interface-mode': () => createElement(ThemeSettingsPage),
  '/settings/storage': () => createElement(DataStoragePage),
  '/settings/voice': () => createElement(PronunciationSettingsPage),
  '/settings/voice/clone': () => createElement(VoiceClonePage),
  '/third-party-libraries': () => createElement(ThirdPartyLibrariesPage),
}
