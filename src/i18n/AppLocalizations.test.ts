import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { AppLocalizations, type TextKey } from './AppLocalizations'
import { startTexts } from './startTexts'

const files: Record<string, string> = {
  'intl_en.json': '{"Save":"Save","Delete":"Delete","Cover":null}',
  'intl_ja.json': '{"Save":"保存"}',
  'intl_fr.json': '{"Save":"Enregistrer"}',
  'intl_ar.json': '{"Save":"حفظ"}',
  'intl_de.json': '[]',
}

async function start(read = async (name: string) => files[name] ?? Promise.reject(new Error(`no ${name}`))) {
  const localizations = new AppLocalizations(read)
  await localizations.ensureEnLoaded()
  return { localizations, text: (key: string) => localizations.state.sprintf(key as TextKey) }
}

test('looks in the language shown, then in English, then shows the key', async () => {
  const { localizations, text } = await start()
  await localizations.load('ja')
  expect(['Save', 'Delete', 'Cover', 'unit.minutes', 'toString'].map(text)).toEqual([
    '保存',
    'Delete',
    'Cover',
    'unit.minutes',
    'toString',
  ])
})

test('a phone that has no table yet still says in Chinese why the app does not start', async () => {
  const localizations = new AppLocalizations(() => Promise.reject(new Error('no network')))
  for (const [code, texts] of Object.entries(startTexts)) {
    await localizations.load(code)
    expect(localizations.isLoaded).toBe(false)
    const table = JSON.parse(readFileSync(`public/assets/l10n/intl_${code}.json`, 'utf8'))
    for (const [key, text] of Object.entries(texts))
      expect([localizations.state.sprintf(key as TextKey), table[key]]).toEqual([text, text])
  }
})

test('English keeps its own order where the language reads the other way', async () => {
  const { localizations, text } = await start()
  await localizations.load('ar')
  expect(['Save', 'Delete'].map(text)).toEqual(['حفظ', '\u2066Delete\u2069'])
})

test('a table that is missing or broken shows English, and is asked for again the next time', async () => {
  const { localizations, text } = await start()
  for (const code of ['ko', 'de']) {
    await localizations.load(code)
    expect(text('Save')).toBe('Save')
  }
  files['intl_ko.json'] = '{"Save":"저장"}'
  await localizations.load('ko')
  expect(text('Save')).toBe('저장')
})

test('the language asked for last is shown, whichever table arrives last', async () => {
  const arrivals = new Map<string, (text: string) => void>()
  const { localizations, text } = await start((name) =>
    name === 'intl_en.json' ? Promise.resolve('{}') : new Promise((resolve) => arrivals.set(name, resolve)),
  )
  const both = Promise.all([localizations.load('ja'), localizations.load('fr')])
  arrivals.get('intl_fr.json')?.(files['intl_fr.json'] ?? '')
  arrivals.get('intl_ja.json')?.(files['intl_ja.json'] ?? '')
  await both
  expect(text('Save')).toBe('Enregistrer')
})
