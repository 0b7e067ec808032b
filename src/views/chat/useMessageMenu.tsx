/*
 * Gives a function that opens a popup menu beside a message and carries out what is chosen there.
 * The popup settles with the key of an entry, and that key picks the operation from a table, so
 * the menu itself knows nothing of copying, speaking or deleting. Deletion is handed to the
 * caller.
 */
import { useService, useServices } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ChatAgentProvider } from '#/model/chat/ChatAgentProvider'
import { MessageInfo } from '#/model/chat/MessageInfo'
import { toSpokenText } from '#/model/chat/spokenText'
import { DevMode } from '#/model/profile/DevMode'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { Icon, type IconName } from '#/ui/icon'
import { markdownToPlainText } from '#/ui/markdown'
import { Navigator } from '#/ui/navigator'
import { Modal } from '#/ui/page'
import { MenuList } from '#/ui/panel'
import { TextCopier } from '#/ui/toast'
import { useSay } from '#/views/voice/useSay'
import styles from './MessageMenu.module.css'
import { voiceSettingsOf } from './voiceSettingsOf'

type Operation = 'copy' | 'playVoice' | 'delete'

/** What can be done with a message: to copy it, to hear it, to delete it. */
export function useMessageMenu(peerId: string, onDelete: (message: MessageInfo) => void) {
  const sprintf = useSprintf()
  const services = useServices()
  const navigator = useService(Navigator)
  const say = useSay()

  // The keys must match Operation, since the chosen key is looked up here.
  const operations = {
    copy(message: MessageInfo) {
      const text = MessageInfo.getText(message)
      // Text that consists of nothing but markup may come out empty; the raw text is copied then.
      void services.get(TextCopier).toCopyText(markdownToPlainText(text) || text)
    },
    playVoice(message: MessageInfo) {
      const text = MessageInfo.getText(message)
      // Looked up at each playing, so the voice follows the partner's present settings.
      const voice = voiceSettingsOf(services.get(ChatAgentProvider).getChatAgent(peerId))
      const source = WordVoiceSource.fromStream(toSpokenText(text) || text, { ...voice, key: `message ${text}` })
      void say(source)
    },
    delete: onDelete,
  }

  /** @param top where the finger rests, in pixels from the top of the screen. */
  return async (message: MessageInfo, top: number) => {
    // A blank message offers nothing to copy or hear, and one that is still streaming isn't
    // complete, so neither gets a menu.
    if (!MessageInfo.getText(message).trim() || MessageInfo.isActiveStream(message)) return
    const entries: { key: Operation; title: string; icon: IconName }[] = [
      { key: 'copy', title: sprintf('Copy text'), icon: 'copy' },
      ...(services.get(DevMode).state.devModeEnable
        ? [{ key: 'playVoice', title: sprintf('Play'), icon: 'voice' } as const]
        : []),
      { key: 'delete', title: sprintf('Delete'), icon: 'list_item_delete' },
    ]
    const height = 58 * entries.length
    // Centres the menu on the finger within the screen. Two entries make 116 pixels: on a screen
    // 800 high, a finger at 100 gives 42, one at 20 gives 8 instead of -38, and one at 790 gives
    // 672 instead of 732. On a very low screen the upper margin of 8 wins.
    const place = Math.max(8, Math.min(top - height / 2, window.innerHeight - height - 12))
    const chosen = await navigator.open<Operation>({
      kind: 'popup',
      content: ({ close }) => (
        <Modal
          label={sprintf('More')}
          barrierColor="var(--semi-transparent-black)"
          className={styles.menu}
          style={{ top: place }}
          onTapOutside={() => close()}
        >
          <MenuList label={sprintf('More')}>
            {entries.map(({ key, title, icon }) => (
              <button key={key} type="button" role="menuitem" data-operation={key} onClick={() => close(key)}>
                <Icon name={icon} size={20} />
                {title}
              </button>
            ))}
          </MenuList>
        </Modal>
      ),
    }).result
    // A tap outside closes without a key, and then nothing is done.
    if (chosen) operations[chosen](message)
  }
}
