import { expect, test } from 'vitest'
import { AppLocalizations } from './AppLocalizations'
import { LocaleProvider } from './LocaleProvider'

function start(saved: string | undefined, ...languages: string[]) {
  const values = new Map(saved === undefined ? [] : [['locale', saved]])
  const preferences = {
    get: (key: string) => values.get(key),
    set: (key: string, value: string) => !!values.set(key, value),
    remove: (key: string) => void values.delete(key),
  }
  const localizations = new AppLocalizations(async () => '{}')
  return { provider: new LocaleProvider(localizations, preferences, { languages }), localizations, values }
}

test('a saved choice wins over the device', async () => {
  const { provider, localizations } = start('ja', 'de-AT')
  await provider.resolve()
  expect(provider.state.requestLocale).toBe('ja')
  expect(localizations.state.localeCode).toBe('ja')
})

test('following the device again keeps the language shown until the next start', async () => {
  const { provider, values } = start(undefined, 'de-AT')
  await provider.resolve()
  await provider.setLocale('ja')
  expect(values.get('locale')).toBe('ja')
  await provider.setLocale(null)
  expect(values.has('locale')).toBe(false)
  expect(provider.state).toEqual({ selectedLocaleCode: null, requestLocale: 'ja' })
})
