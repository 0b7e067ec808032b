import { expect, test, vi } from 'vitest'
import { SentenceTranslations } from './SentenceTranslations'

test('a sentence is translated once, unless that failed, it was long ago or the language is another', async () => {
  const answers = ['', '一']
  const translateText = vi.fn(async () => ({ ok: true as const, value: answers.shift() ?? '二' }))
  const dictionary = { dbLanguage: 'zh_CN' }
  const translations = new SentenceTranslations({ translateText }, dictionary)
  expect(await translations.translate('One.')).toBe('')
  expect(await Promise.all([translations.translate('One.'), translations.translate(' One. ')])).toEqual(['一', '一'])
  expect(translateText).toHaveBeenCalledTimes(2)

  await translations.translate('Two.')
  for (let count = 0; count < 99; count++) {
    await translations.translate(`${count}`)
    await translations.translate('One.')
  }
  expect(translateText).toHaveBeenCalledTimes(102)
  await translations.translate('Two.')
  expect(translateText).toHaveBeenCalledTimes(103)
  dictionary.dbLanguage = 'ja'
  await translations.translate('Two.')
  expect(translateText).toHaveBeenCalledTimes(104)
})
