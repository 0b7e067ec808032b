import { useBusy, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ChatUser } from '#/model/chat/ChatAgent'
import { ChatAgentProvider } from '#/model/chat/ChatAgentProvider'
import { ChatRepository } from '#/model/chat/ChatRepository'
import { UserAvatar } from '#/ui/controls'
import { BackIconPanel, BasePage } from '#/ui/page'
import { GroupPanel, GroupView, ItemTile } from '#/ui/panel'
import { Sheets } from '#/ui/sheet'
import { TextCopier } from '#/ui/toast'
import { RemarkSheet } from './RemarkSheet'
import styles from './UserPage.module.css'

/** Whom the learner talks to, and what may be done about that one. */
export function UserPage({ peerId }: { peerId: string }) {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const agents = useService(ChatAgentProvider)
  const repository = useService(ChatRepository)
  const { toCopyText } = useService(TextCopier)
  const peer = useStore(agents, () => agents.getChatAgent(peerId)?.dialogue)
  const [isBusy, whileBusy] = useBusy()
  if (!peer) return <BasePage title={sprintf('Chat info')} leading={<BackIconPanel />} />

  const setRemark = () =>
    void sheets.showCustomModalBottomSheet(({ close }) => <RemarkSheet peer={peer} onClose={close} />, {
      title: sprintf('Remark'),
      showCloseAction: true,
    })
  /** Shown only once the server has it. */
  const change = async (send: () => Promise<boolean>, changed: Partial<ChatUser>) => {
    if (await whileBusy(send())) agents.changeDialogueUser({ ...peer, ...changed })
  }
  return (
    <BasePage title={sprintf('Chat info')} leading={<BackIconPanel />}>
      <div className={styles.profile}>
        <UserAvatar userAvatarUrl={peer.userAvatarUrl} size={80} />
        <h2>{ChatUser.getDisplayName(peer)}</h2>
      </div>
      <GroupView>
        <GroupPanel padding={0}>
          <ItemTile title={sprintf('Set Remark')} value={peer.remarkName ?? ''} onTap={setRemark} />
          <ItemTile title={sprintf('User Address')} value={peer.userId} onTap={() => void toCopyText(peer.userId)} />
        </GroupPanel>
      </GroupView>
      <GroupView>
        <GroupPanel padding={0}>
          <ItemTile
            type="switchItem"
            title={sprintf('Sticky on Top')}
            value={peer.isSticky}
            isEnabled={!isBusy}
            onTap={(isSticky) => void change(() => repository.setSticky(peer, isSticky), { isSticky })}
          />
          <ItemTile
            type="switchItem"
            title={sprintf('Add to Archive')}
            value={peer.isArchived}
            isEnabled={!isBusy}
            onTap={(isArchived) => void change(() => repository.setArchived(peer, isArchived), { isArchived })}
          />
          <ItemTile
            type="switchItem"
            title={sprintf('Block Chat')}
            value={peer.isBlock}
            isEnabled={!isBusy}
            onTap={(isBlock) => void change(() => repository.setBlocked(peer, isBlock), { isBlock })}
          />
        </GroupPanel>
      </GroupView>
    </BasePage>
  )
}
