import { useState } from 'react'
import { expect, test } from 'vitest'
import { cdp, page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ServicesContext } from '#/base/react'
import { Services } from '#/base/Services'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { Device } from '#/platform/Device'
import { SearchInput } from './SearchInput'

type Send = (method: string, parameters: object) => Promise<unknown>

function Page({ onChange }: { onChange: (text: string) => void }) {
  const [text, setText] = useState('')
  const change = (text: string) => {
    onChange(text)
    setText(text)
  }
  return <SearchInput takesFocus hintText="Search" value={text} onChange={change} />
}

async function renderInput(userAgent: string) {
  /** What the page gets to see. */
  const texts: string[] = []
  const services = new Services()
    .add(AppLocalizations, () => new AppLocalizations(async () => '{}'))
    .add(Device, () => ({ userAgent }) as Device)
  await render(
    <ServicesContext value={services}>
      <Page onChange={(text) => texts.push(text)} />
    </ServicesContext>,
  )
  const send = cdp().send as unknown as Send
  return {
    texts,
    compose: (text: string) =>
      send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length }),
    finish: (text: string) => send('Input.insertText', { text }),
  }
}

test('syllables on their way to a Chinese word are not searched', async () => {
  const { texts, compose, finish } = await renderInput('Linux')
  await compose('p')
  await compose('ping')
  await finish('苹')
  await compose('guo')
  await finish('果')
  expect(texts).toEqual(['苹', '苹果'])
})

test('English that a phone composes is searched with every letter, but not the syllables of a Chinese keyboard', async () => {
  const { texts, compose, finish } = await renderInput('Linux; Android 14')
  await compose('a')
  await compose('ap')
  await finish('ap')
  expect(texts.slice(0, 2)).toEqual(['a', 'ap'])
  await finish(' ')
  await compose('p')
  await finish('苹')
  const before = texts.length
  await compose('guo')
  expect(texts).toHaveLength(before)
  await finish('果')
  expect(texts.at(-1)).toBe('ap 苹果')

  await page.getByRole('button', { name: 'Clear' }).click()
  await compose('p')
  await compose('pe')
  expect(texts.slice(-3)).toEqual(['', 'p', 'pe'])
})
