import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Conversation } from '#/model/chat/Conversation'
import { useDeletionQuestion } from '#/ui/dialog'
import { Toasts } from '#/ui/toast'

/** Deletes all that was said in a conversation, once the learner has confirmed it, and tells what came of it. */
export function useHistoryDeletion() {
  const sprintf = useSprintf()
  const confirmDeletion = useDeletionQuestion()
  const { showToast } = useService(Toasts)
  return async (conversation: Conversation) => {
    const isConfirmed = await confirmDeletion(
      sprintf('Deleting chat history cannot be restored. \nAre you sure you want to delete it?'),
    )
    if (!isConfirmed) return
    const isGone = await conversation.clear()
    showToast(sprintf(isGone ? 'Chat history deleted' : 'Operation failed, please try again'))
  }
}
