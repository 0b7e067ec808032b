/*
 * Offers one button for each ability to be tried: AES in both directions, a toast, a loading
 * dialog, the audio page and the rating prompt. Encryption, decryption and the rating prompt
 * report through the shared result line, each replacing what stood there. Encryption also keeps
 * its output apart from that line, because decryption takes it as input. Encryption therefore has
 * to come first for a round trip.
 */
import { useState } from 'react'
import { Clock } from '#/base/Clock'
import { aesDecrypt, aesEncrypt } from '#/base/digests'
import { log } from '#/base/log'
import { useIsMounted, useService } from '#/base/react'
import { AppRatingPromptService } from '#/model/telemetry/AppRatingPromptService'
import { Button } from '#/ui/controls'
import { Dialogs, LoadingDialogTextNotifier } from '#/ui/dialog'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { AppLogo } from '#/ui/panel'
import { Toasts } from '#/ui/toast'
import styles from './TestPage.module.css'

/** Protects nothing: it only shows that both directions agree. */
const keyText = 'sample'

/**
 * These names label the buttons and serve as their keys, so they must differ from one another. The
 * prompt call is the same for each of them.
 */
const triggers = ['完成首篇文章', '连续 3 天', '连续 7 天', '累计 10 篇']

/** Single abilities of the app, to be tried by hand. */
export function TestPage() {
  const clock = useService(Clock)
  const dialogs = useService(Dialogs)
  const navigator = useService(Navigator)
  const rating = useService(AppRatingPromptService)
  const { showToast } = useService(Toasts)
  const isOpen = useIsMounted()
  const [result, setResult] = useState('result：')
  // Kept apart from result, which the other actions overwrite: encrypting, trying the rating
  // prompt and then decrypting still works on the sealed text.
  const [sealedText, setSealedText] = useState('')

  const encrypt = async () => {
    const sealed = await aesEncrypt('1', keyText)
    log(`aseEncodeResult: ${sealed}`)
    setSealedText(sealed)
    setResult(sealed)
  }
  const decrypt = async () => {
    const text = await aesDecrypt(sealedText, keyText)
    log(`deCodeResult: ${text}`)
    setResult(text)
  }
  // The dialog receives the notifier rather than a fixed text, so its line can be changed while it
  // is open. Two seconds later the new value is set on that same object.
  const showLoading = () => {
    const notifier = new LoadingDialogTextNotifier('Loading...')
    dialogs.showLoading(notifier)
    clock.after(2000, () => {
      notifier.value = 'xxxx'
    })
  }
  const showRatingPrompt = async () => {
    const action = await rating.showForDebug()
    // The prompt may be answered after the page has gone, so the ref is read after the await and
    // not before. A null or undefined action is shown as "dismissed".
    if (isOpen.current) setResult(`rating action: ${action ?? 'dismissed'}`)
  }
  return (
    <BasePage title="Test" leading={<BackIconPanel />}>
      <div className={styles.column}>
        <AppLogo size={70} />
        <output className={styles.result}>{result}</output>
        <Button onClick={() => void encrypt()}>AES Encrypt</Button>
        <Button onClick={() => void decrypt()}>AES Decrypt</Button>
        <Button onClick={() => showToast('xxxx')}>showToast</Button>
        <Button onClick={showLoading}>showLoading</Button>
        <Button onClick={() => void navigator.navigateTo('/dev/audio')}>createAudio</Button>
        <h2 className={styles.heading}>--- 打星提示弹窗 ---</h2>
        {triggers.map((trigger) => (
          <Button key={trigger} onClick={() => void showRatingPrompt()}>
            弹出: {trigger}
          </Button>
        ))}
      </div>
    </BasePage>
  )
}
