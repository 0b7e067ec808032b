/*
 * Checks that a slow search for the coach doesn't pull the learner away from a page opened
 * meanwhile, and that a later tap still leads there.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { ChatAgentProvider } from '#/model/chat/ChatAgentProvider'
import { renderStack } from '#/ui/testing/renderStack'
import { useStartChat } from './useStartChat'

function Invitation() {
  const { startChat, isFinding } = useStartChat()
  return (
    <button type="button" disabled={isFinding} onClick={() => void startChat()}>
      {'Chat'}
    </button>
  )
}

test('whoever has gone on before the coach is found is left in peace', async () => {
  // Resolved by hand, so that the search stays pending while another page is opened.
  const coach = Promise.withResolvers<void>()
  const { services, navigator } = await renderStack(<Invitation />)
  // This provider never has a coach, so the address found is the one for choosing a coach.
  services.add(ChatAgentProvider, () => ({ refreshData: () => coach.promise }) as ChatAgentProvider)
  const chat = page.getByRole('button', { name: 'Chat' })
  await chat.click()
  const dictionary = navigator.open({ content: 'The dictionary' })
  coach.resolve()
  await expect.poll(() => document.querySelector('button')?.disabled).toBe(false) // the search has ended
  expect(navigator.stack.at(-1)?.id).toBe(dictionary.id)

  dictionary.close()
  // The promise is already resolved and the button's page is on top again, so this time the
  // navigation goes through.
  await chat.click()
  await expect.poll(() => navigator.stack.at(-1)?.settings.name).toBe('/coach')
})
