import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Clock, FakeClock } from '#/base/Clock'
import { ServicesContext } from '#/base/react'
import { Services } from '#/base/Services'
import { InteractivePlusText } from './InteractivePlusText'
import { InteractiveWordText } from './InteractiveWordText'

const sentence = 'Hello, world 42! Hello'

async function show({ hasTap = true, hasLongPress = true } = {}) {
  const clock = new FakeClock()
  const heard: string[] = []
  const screen = await render(
    <ServicesContext value={new Services().add(Clock, () => clock)}>
      {/* biome-ignore lint/a11y: stands for a card that is tapped as a whole */}
      <div onClick={() => heard.push('around')}>
        <InteractivePlusText
          text={sentence}
          highlightWords={new Map([['world', 'bold']])}
          selectedIndex={8}
          onTap={hasTap ? (word, index) => heard.push(`tap ${word} ${index}`) : undefined}
          onLongPress={hasLongPress ? (word, index) => heard.push(`long ${word} ${index}`) : undefined}
        />
      </div>
    </ServicesContext>,
  )
  const text = screen.container.querySelector('p') as HTMLElement
  const word = (content: string) => screen.getByText(content, { exact: true }).last()
  return { clock, heard, text, word }
}

const finger = (type: string, target: Element, x = 0) =>
  target.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'touch', pointerId: 5, clientX: x }))
const click = (target: Element) => target.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))

test('shows the text as it is, with highlighted words and the selected one of two that are equal', async () => {
  const { text } = await show()
  expect(text.textContent).toBe(sentence)
  expect(text.querySelector('.bold')?.textContent).toBe('world')
  expect([...text.querySelectorAll('[aria-current]')]).toEqual([text.lastElementChild])
})

test('a tap reaches the word, and what lies around only beside the words', async () => {
  const { heard, text, word } = await show()
  await userEvent.click(word('Hello'))
  await expect.poll(() => heard).toEqual(['tap Hello 8'])
  click(text)
  expect(heard).toEqual(['tap Hello 8', 'around'])
})

test('without a tap of its own, a tap on a word reaches what lies around', async () => {
  const { heard, word } = await show({ hasTap: false })
  await userEvent.click(word('world'))
  await expect.poll(() => heard).toEqual(['around'])
})

test('a long press is no tap', async () => {
  const { clock, heard, word } = await show()
  const target = word('world').element()
  finger('pointerdown', target)
  await clock.advance(499)
  expect(heard).toEqual([])
  await clock.advance(1)
  finger('pointerup', target)
  click(target)
  expect(heard).toEqual(['long world 3'])

  await new Promise((done) => setTimeout(done))
  finger('pointerdown', target)
  finger('pointerup', target)
  click(target)
  await clock.advance(1000)
  expect(heard).toEqual(['long world 3', 'tap world 3'])
})

test.each([
  ['slips away', 'pointermove'],
  ['scrolls', 'pointercancel'],
])('a finger that %s presses nothing', async (_, event) => {
  const { clock, heard, word } = await show()
  finger('pointerdown', word('world').element())
  finger(event, word('world').element(), 19)
  await clock.advance(1000)
  expect(heard).toEqual([])
})

test('the keyboard finds every word behind a single tab stop', async () => {
  const { heard, text, word } = await show()
  expect(text.querySelectorAll('[tabindex="0"]')).toHaveLength(1)
  await userEvent.keyboard('{Tab}{ArrowRight}{ArrowRight}{ArrowLeft}{Enter}{Shift>}{F10}{/Shift}')
  expect(document.activeElement).toBe(word('world').element())
  expect(heard).toEqual(['tap world 3', 'long world 3'])
})

test.each([
  ["don't!", "don't"],
  [' ice cream ', 'ice cream'],
  ['?!', ''],
])('the word "%s" is reported as "%s"', async (text, reported) => {
  const taps: string[] = []
  const screen = await render(<InteractiveWordText text={text} showComma onTap={(word) => taps.push(word)} />)
  await expect.element(screen.getByRole('button')).toHaveTextContent(text.trim())
  await userEvent.click(screen.getByRole('button'))
  await expect.poll(() => taps).toEqual([reported])
  expect(screen.container.textContent).toBe(`${text},`)
})
