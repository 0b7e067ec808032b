import { useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { ChatUser } from '#/model/chat/ChatAgent'
import { ChatAgentProvider } from '#/model/chat/ChatAgentProvider'
import { ChatRepository } from '#/model/chat/ChatRepository'
import { Button, TextField } from '#/ui/controls'
import { Loading } from '#/ui/loading'
import styles from './RemarkSheet.module.css'

/** The learner's own name for the other one. */
export function RemarkSheet({ peer, onClose }: { peer: ChatUser; onClose: () => void }) {
  const sprintf = useSprintf()
  const loading = useService(Loading)
  const agents = useService(ChatAgentProvider)
  const repository = useService(ChatRepository)
  const [text, setText] = useState(peer.remarkName ?? '')
  const [isMissing, setMissing] = useState(false)

  const save = async () => {
    const remarkName = text.trim()
    setMissing(!remarkName)
    if (!remarkName) return
    const isSaved = await loading.during(repository.setChatUserRemark(peer.userId, remarkName))
    if (isSaved) agents.changeDialogueUser({ ...peer, remarkName })
    onClose()
  }
  return (
    <div className={styles.sheet}>
      <TextField
        value={text}
        onChange={(text) => {
          setText(text)
          setMissing(false)
        }}
        hintText={sprintf('Remark')}
        maxLength={20}
        errorText={isMissing ? sprintf('Please enter remarks') : null}
      />
      <Button variant="positive" onClick={() => void save()}>
        {sprintf('Confirm')}
      </Button>
    </div>
  )
}
