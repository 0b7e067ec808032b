/*
 * Turns each failure that a conversation reports into a toast, for as long as the calling
 * component is mounted.
 */
import { useEffect } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Conversation } from '#/model/chat/Conversation'
import { Toasts } from '#/ui/toast'

/** Says why a message stands there with a red mark. */
export function useFailureNotices(conversation: Conversation) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  // What onFailure returns becomes the cleanup of the effect, which React runs before it
  // subscribes to another conversation and on unmounting.
  useEffect(
    () =>
      conversation.onFailure(({ code, message }) => {
        // A text that comes with the failure goes before the code: 503 with a message shows that
        // message.
        if (message) showToast(message)
        else if (code === 400)
          showToast(sprintf('The chat has been blocked by the user and cannot receive this message.'))
        else if (code === 503) showToast(sprintf('The coach can’t answer right now. Tap the red mark to ask again.'))
        else showToast(sprintf('Failed to send message'))
      }),
    [conversation, showToast, sprintf],
  )
}
