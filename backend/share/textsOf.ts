import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { getLanguageCodeBySystemLocale, type LanguageCode } from '#/i18n/languages'
import { root } from '../settings'

const tables = new Map<LanguageCode, Promise<AppLocalizations>>()

async function load(code: LanguageCode): Promise<AppLocalizations> {
  const texts = new AppLocalizations((name) => readFile(join(root, 'public/assets/l10n', name), 'utf8'))
  await texts.ensureEnLoaded()
  await texts.load(code)
  return texts
}

/** The app's texts in the first language that a browser names. */
export async function textsOf(acceptedLanguages = ''): Promise<AppLocalizations['state']> {
  const code = getLanguageCodeBySystemLocale(/^[\w-]+/.exec(acceptedLanguages)?.[0] ?? 'en')
  const known = tables.get(code) ?? load(code)
  tables.set(code, known)
  return (await known).state
}
