import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ServicesContext } from '#/base/react'
import { Services } from '#/base/Services'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { Sheets } from '#/ui/sheet'
import { useWordInfoDialog } from './WordInfoDialog'

function Text({ text }: { text: string }) {
  const showWordInfoDialog = useWordInfoDialog()
  return (
    <button type="button" onClick={() => void showWordInfoDialog(text)}>
      {'Explain'}
    </button>
  )
}

test.each([
  ['“Don’t,”', ["Don't"]],
  ['请说apple吧', ['apple']],
  ['苹果 42', []],
])('of "%s" it explains %j', async (text, words) => {
  const explained: string[] = []
  const showCustomModalBottomSheet = async (_: unknown, { label }: { label: string }) => void explained.push(label)
  const services = new Services()
    .add<unknown>(Sheets, () => ({ showCustomModalBottomSheet }))
    .add<unknown>(WordVoicePlayer, () => ({ stopSince() {} }))
  await render(
    <ServicesContext value={services}>
      <Text text={text} />
    </ServicesContext>,
  )
  await page.getByRole('button').click()
  await expect.poll(() => explained).toEqual(words)
})
