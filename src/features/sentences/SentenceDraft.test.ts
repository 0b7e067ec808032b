import { expect, test, vi } from 'vitest'
import { SentenceDraft } from './SentenceDraft'

function openDraft(translate: (sentence: string) => Promise<string | undefined>) {
  const addSentences = vi.fn(async () => true)
  return { draft: new SentenceDraft({ addSentences }, { translate }), addSentences }
}

test('a single sentence takes its translation along, also one that was written first', async () => {
  const { draft, addSentences } = openDraft(async () => undefined)
  draft.setTranslation(' 下雨了 ')
  draft.write('It rains.')
  await draft.translate() // there is none to be had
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
  await draft.translate()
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
