import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { MakeArticleSettingsProvider } from '#/model/articles/MakeArticleSettingsProvider'
import { VoiceTone } from '#/model/voice/VoiceTone'
import { TabBar } from '#/ui/list'
import { GroupPanel, GroupView } from '#/ui/panel'
import { useSilenceAtEnd } from '#/views/voice/useSilenceAtEnd'
import { VoiceItem } from './VoiceItem'

/** Where the learner chooses the voice that reads articles. */
export function ArticleVoices() {
  const sprintf = useSprintf()
  const settings = useService(MakeArticleSettingsProvider)
  const current = useStore(settings, () => settings.voiceTone)
  const groups = [VoiceTone.femaleVoices, VoiceTone.maleVoices]
  const [index, setIndex] = useState(() => groups.findIndex((voices) => voices.some(({ id }) => id === current.id)))
  const tabs = [sprintf('voice_tone_tab.Female'), sprintf('voice_tone_tab.Male')]
  useSilenceAtEnd()

  return (
    <GroupView title={sprintf('Article Voice')}>
      <GroupPanel padding="8px 0">
        <TabBar tabs={tabs} index={index} onIndexChange={setIndex} layout="start" />
        <div role="tabpanel" aria-label={tabs[index]} style={{ marginBlockStart: 8 }}>
          {groups[index]?.map((voice) => (
            <VoiceItem
              key={voice.id}
              voice={voice}
              isSelected={voice.id === current.id}
              onSelect={() => settings.updateVoiceTone(voice)}
            />
          ))}
        </div>
      </GroupPanel>
    </GroupView>
  )
}
