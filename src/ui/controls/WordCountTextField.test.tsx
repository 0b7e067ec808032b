/*
 * Drives the word-limited field in a real browser, since caret, insertion and input method are
 * what it must get right. `show` mounts it in a small stateful form and focuses it. The tests then
 * edit through the browser and compare the element's own text and caret with the values passed to
 * `onChange`.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'
import { WordCountTextField } from './WordCountTextField'

/**
 * The field is controlled, so the form has to hand each reported text back as `value`. `changes`
 * is filled outside of React's state, which lets a test count the reports as well as read them.
 */
function Form({ initial, wordLimit, changes }: { initial: string; wordLimit: number; changes: string[] }) {
  const [text, setText] = useState(initial)
  const change = (value: string) => {
    changes.push(value)
    setText(value)
  }
  return <WordCountTextField value={text} onChange={change} wordLimit={wordLimit} hintText="Title" />
}

async function show(initial: string, wordLimit: number) {
  const changes: string[] = []
  const { screen } = await renderStack(<Form initial={initial} wordLimit={wordLimit} changes={changes} />)
  const element = screen.getByRole('textbox', { name: 'Title' }).element() as HTMLTextAreaElement
  element.focus()
  return { changes, element, counter: screen.container.querySelector('p') }
}

const words = (count: number) => Array.from({ length: count }, () => 'word').join(' ')

test('cuts what is pasted beyond the limit and reports the rest once', async () => {
  const { changes, element, counter } = await show('', 50)
  document.execCommand('insertText', false, words(60))
  // The blank after the fiftieth word survives the cut, and one insertion gives one report,
  // already cut.
  expect(changes).toEqual([`${words(50)} `])
  await expect.poll(() => counter?.textContent).toBe('50/50')
  expect(element.value).toBe(`${words(50)} `)
  expect(element.selectionStart).toBe(element.value.length)
})

test('leaves the caret where one types, also when the end is cut', async () => {
  const { changes, element } = await show('one three four', 3)
  // The caret stands before "three". Up to "two" the text still has three words, "one twothree
  // four". The blank makes it four, so "four" is cut off, and the caret stays at 4 + 4 = 8 instead
  // of jumping to the end.
  element.setSelectionRange(4, 4)
  await userEvent.keyboard('two ')
  expect(changes.at(-1)).toBe('one two three ')
  expect(element.selectionStart).toBe(8)
})

test('takes a punctuation mark off again when the limit is reached', async () => {
  const { element } = await show('one two', 2)
  element.setSelectionRange(7, 7)
  await userEvent.keyboard('!')
  expect(element.value).toBe('one two')
})

test('lets an input method finish before it cuts', async () => {
  const { changes, element, counter } = await show('你好', 3)
  element.setSelectionRange(2, 2)
  // The DevTools protocol can hold a composition open between two steps, which plain key presses
  // don't do.
  const session = cdp() as unknown as { send(method: string, parameters: object): Promise<void> }
  const compose = (text: string) =>
    session.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  // Phone keyboards compose English words too: a button that waits for a text must not wait for the next blank.
  await compose('shi')
  // Two Chinese characters and "shi" make three words, which is within the limit, so the
  // unfinished text is reported.
  await expect.poll(() => changes).toEqual(['你好shi'])
  await compose("shi'jie")
  // "shi'jie" counts as two, which makes four. While composing, such a text is only shown and
  // counted, neither cut nor reported, hence still one change.
  await expect.poll(() => counter?.textContent).toBe('4/3')
  expect(element.value).toBe("你好shi'jie")
  expect(changes).toHaveLength(1)

  // Committing the composition ends it. 你好世界 has four words, so the last character goes.
  await session.send('Input.insertText', { text: '世界' })
  await expect.poll(() => changes.at(-1)).toBe('你好世')
  expect(element.value).toBe('你好世')
})
