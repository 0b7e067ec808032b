import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const DataStoragePage = lazyPage(() => import('./DataStoragePage'), 'DataStoragePage')
const LanguagePage = lazyPage(() => import('./LanguagePage'), 'LanguagePage')
const ThemeSettingsPage = lazyPage(() => import('./ThemeSettingsPage'), 'ThemeSettingsPage')
const PronunciationSettingsPage = lazyPage(() => import('./PronunciationSettingsPage'), 'PronunciationSettingsPage')
const ThirdPartyLibrariesPage = lazyPage(() => import('./ThirdPartyLibrariesPage'), 'ThirdPartyLibrariesPage')

export const settingsRoutes: Routes = {
  '/language': () => createElement(LanguagePage),
  '/settings/interface-mode': () => createElement(ThemeSettingsPage),
  '/settings/storage': () => createElement(DataStoragePage),
  '/settings/voice': () => createElement(PronunciationSettingsPage),
  '/third-party-libraries': () => createElement(ThirdPartyLibrariesPage),
}
