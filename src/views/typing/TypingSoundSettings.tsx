import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { TypingAudioService } from '#/model/typing/TypingAudioService'
import { GroupPanel, GroupView, ItemTile } from '#/ui/panel'

/** Which sounds the learner hears while typing. */
export function TypingSoundSettings() {
  const sprintf = useSprintf()
  const audio = useService(TypingAudioService)
  const { keySoundEnabled, wordChangeSoundEnabled } = useStore(audio, (state) => state)
  return (
    <GroupView title={sprintf('Audio Effects')} padding="0 0 16px">
      <GroupPanel padding="0">
        <ItemTile
          type="switchItem"
          title={sprintf('Key Sound')}
          subtitle={sprintf('Play sound when typing')}
          value={keySoundEnabled}
          onTap={(isOn) => audio.change({ keySoundEnabled: isOn })}
        />
        <ItemTile
          type="switchItem"
          title={sprintf('Word Change Sound')}
          subtitle={sprintf('Play sound when completing a word')}
          value={wordChangeSoundEnabled}
          onTap={(isOn) => audio.change({ wordChangeSoundEnabled: isOn })}
        />
      </GroupPanel>
    </GroupView>
  )
}
