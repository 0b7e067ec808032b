/*
 * Opens the message menu in a real browser and deletes a message without a pointer, through a
 * small button that stands in for the message.
 */
import { parse } from 'valibot'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { messageSchema } from '#/model/chat/MessageInfo'
import { DevMode } from '#/model/profile/DevMode'
import { renderStack } from '#/ui/testing/renderStack'
import { useMessageMenu } from './useMessageMenu'

const message = parse(messageSchema, { content: 'Hello!' })

function Message({ onDelete }: { onDelete: () => void }) {
  const showMenu = useMessageMenu('coach', onDelete)
  return (
    <button type="button" onClick={() => void showMenu(message, 100)}>
      {'Hello!'}
    </button>
  )
}

test('a message is deleted by the keyboard alone', async () => {
  const onDelete = vi.fn()
  const { services } = await renderStack(<Message onDelete={onDelete} />)
  // With the mode off there is no Play entry, so a single arrow down leads from Copy to Delete.
  // The hook asks for the mode only when the menu opens, so adding it after rendering is early
  // enough.
  services.add(DevMode, () => ({ state: { devModeEnable: false } }) as DevMode)
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(page.getByRole('menuitem', { name: 'Copy text' })).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  // Polled, because the hook calls back only after the popup has given its result.
  await expect.poll(() => onDelete.mock.calls).toEqual([[message]])
})
