import type { Services } from '#/base/Services'
import { toLanguageTag } from '#/base/text/toLanguageTag'
import { LocaleProvider } from '#/i18n/LocaleProvider'
import { isRTL } from '#/i18n/languages'
import { AppThemeProvider } from '#/model/profile/AppThemeProvider'
import { Device } from '#/platform/Device'
import { followKeyboard } from '#/ui/page'

/**
 * Keeps the document in the learner's language, reading direction and theme, and tells it of the on-screen keyboard; the
 * style sheets do the rest.
 */
export function followAppearance(services: Services) {
  const locale = services.get(LocaleProvider)
  const theme = services.get(AppThemeProvider)
  const device = services.get(Device)
  const root = document.documentElement

  const showLanguage = () => {
    const code = locale.state.requestLocale ?? 'en'
    root.lang = toLanguageTag(code)
    root.dir = isRTL(code) ? 'rtl' : 'ltr'
  }
  const showTheme = () => {
    const mode = theme.state.appThemeMode
    if (mode === 'system') delete root.dataset.theme
    else root.dataset.theme = mode
    device.barColour(getComputedStyle(root).backgroundColor)
  }

  followKeyboard()
  showLanguage()
  showTheme()
  locale.subscribe(showLanguage)
  theme.subscribe(showTheme)
  device.onDark(showTheme)
}
