import { expect, test, vi } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { SentenceDraft } from './SentenceDraft'

function openDraft(translate: (sentence: string) => Promise<string | undefined>) {
  const addSentences = vi.fn(async () => true)
  const preferences = new FakePreferences()
  const open = () => new SentenceDraft({ addSentences }, { translate }, preferences)
  return { draft: open(), addSentences, open }
}

test('a single sentence takes its translation along, also one that was written first', async () => {
  const { draft, addSentences } = openDraft(async () => '')
  draft.setTranslation(' 下雨了 ')
  draft.write('It rains.')
  expect(await draft.translate()).toBe('missing')
  await draft.save('travel')
  expect(addSentences).toHaveBeenCalledWith(
    [{ sentence: 'It rains.', translation: '下雨了', sourceType: 'manual' }],
    'travel',
  )
})

test('what the learner changes while sentences are translated stays', async () => {
  const { draft, addSentences } = openDraft(async (sentence) => {
    if (sentence === 'One.') draft.write('One.\nTwo!\nThree.')
    return `${sentence} (zh)`
  })
  draft.write('One.\nTwo.\nThree.')
  expect(await draft.translate()).toBeUndefined()
  const [, , three] = draft.state.sentences
  if (three) draft.change(three, { isRemoved: true })
  await draft.save('travel')
  expect(draft.state.translating).toBeUndefined()
  expect(addSentences).toHaveBeenCalledWith(
    [
      { sentence: 'One.', translation: 'One. (zh)', sourceType: 'manual' },
      { sentence: 'Two!', translation: undefined, sourceType: 'manual' },
    ],
    'travel',
  )
})

test('the one sentence that is left gets no translation of those that are gone', async () => {
  const { draft } = openDraft(async (sentence) => {
    if (sentence === 'One.') draft.write('One.')
    return `${sentence} (zh)`
  })
  draft.write('One.\nTwo.')
  await draft.translate()
  expect(draft.state.translation).toBe('One. (zh)')
})

test('no translation is asked for once the page is closed', async () => {
  const asked: string[] = []
  const { draft } = openDraft(async (sentence) => {
    asked.push(sentence)
    draft.close()
    return undefined
  })
  draft.write('One.\nTwo.')
  await draft.translate()
  expect(asked).toEqual(['One.'])
})

test('what was typed is there again after the back key, until it lies in a folder', async () => {
  const { draft, addSentences, open } = openDraft(async () => undefined)
  draft.write('One.\nTwo.')
  const [one] = draft.state.sentences
  if (one) draft.change(one, { translation: '一' })
  draft.close()
  const again = open()
  expect(again.state).toEqual(draft.state)
  addSentences.mockResolvedValueOnce(false)
  await again.save('travel')
  expect(open().state.text).toBe('One.\nTwo.')
  await again.save('travel')
  again.write('Late.')
  expect(open().state.text).toBe('')
})
