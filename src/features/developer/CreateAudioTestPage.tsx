import { useState } from 'react'
import { log } from '#/base/log'
import { useBusy, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { TextHelp } from '#/model/articles/TextHelp'
import { AppConfig } from '#/model/config/AppConfig'
import { VoiceFiles } from '#/model/voice/VoiceFiles'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { Button, CharactersLeft, WordCountTextField } from '#/ui/controls'
import { Dialogs } from '#/ui/dialog'
import { TabBar } from '#/ui/list'
import { Loading, Spinner } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import styles from './CreateAudioTestPage.module.css'

const shortest = 10
const longestTyped = 500

/** Has the server improve a text and speak it. The sound is only named in the log. */
export function CreateAudioTestPage() {
  const sprintf = useSprintf()
  const dialogs = useService(Dialogs)
  const loading = useService(Loading)
  const voices = useService(VoiceFiles)
  const { showToast } = useService(Toasts)
  const { articleMaxLength } = useService(AppConfig).serverConfig
  const { tab, setTab, text, setText, isImproving } = useImprovedText()

  const generate = async () => {
    const content = text.trim()
    if (content.length < shortest || content.length > articleMaxLength)
      return showToast(sprintf('Please enter the learning content of 10 to %s characters', articleMaxLength))
    const isConfirmed = await dialogs.showNoticeDialog({
      message: sprintf('Please confirm the content and generate the translation to start learning'),
      positiveText: sprintf('Confirm'),
      negativeText: sprintf('Resume Edit'),
    })
    if (!isConfirmed) return
    const settings = { language: 'zh-CN', gender: 'female', rateMultiplier: 1 } as const
    const sound = await loading.during(voices.open(WordVoiceSource.fromText(content, settings)))
    log(`CreateAudioTestPage filePath:${sound?.path ?? null}`)
    if (sound) showToast('Generate audio success')
  }
  return (
    <BasePage title={sprintf('CreateAudio')} leading={<BackIconPanel />} decoration="right" isResizedForKeyboard>
      <div className={styles.page}>
        <h2>
          <bdi>Writing articles:</bdi>
        </h2>
        <WordCountTextField
          value={text}
          onChange={setText}
          hintText={sprintf(
            'Please enter the learning text in your native language. The limit is 10 to %s characters.',
            articleMaxLength,
          )}
          maxLength={longestTyped}
          minLines={8}
          maxLines={12}
          showCounter={false}
        />
        <CharactersLeft text={text} limit={longestTyped} />
        <div className={styles.tabs}>
          <TabBar tabs={[sprintf('View Original'), sprintf('AI Optimization')]} index={tab} onIndexChange={setTab} />
          <span className={styles.work}>{isImproving && <Spinner size={16} />}</span>
        </div>
        <Button onClick={() => void generate()}>{sprintf('Generate Audio')}</Button>
      </div>
    </BasePage>
  )
}

/** The text as it was typed (tab 0), and what the server has made of it (tab 1). Both can be edited. */
function useImprovedText() {
  const help = useService(TextHelp)
  const [tab, setTab] = useState(0)
  const [texts, setTexts] = useState<readonly string[]>(['', ''])
  const [improvedText, setImprovedText] = useState('')
  const [isImproving, whileImproving] = useBusy()
  const [typed = ''] = texts

  const improve = async () => {
    if (isImproving || typed === '') return
    setImprovedText(typed)
    const answer = await whileImproving(help.getImprovedText(typed))
    if (answer.ok) setTexts(([typed = '']) => [typed, answer.value])
  }
  return {
    tab,
    text: texts[tab] ?? '',
    isImproving,
    setText: (text: string) => setTexts(texts.with(tab, text)),
    setTab(next: number) {
      setTab(next)
      if (next === 0 || (tab === 0 && typed === improvedText)) return
      if (typed !== improvedText) setTexts([typed, typed]) // until there is a better one
      void improve()
    },
  }
}
