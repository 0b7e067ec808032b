import { useEffect, useState } from 'react'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { RemoteConfig } from '#/model/config/RemoteConfig'
import { Navigator } from '#/ui/navigator'
import { BasePage } from '#/ui/page'
import { AppLogo } from '#/ui/panel'
import { Button } from '#/ui/style'
import styles from './intro.module.css'

/** The first page of a new learner. It greets as soon as the languages on offer are known. */
export function IntroWelcomePage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const remoteConfig = useService(RemoteConfig)
  const [isReady, setIsReady] = useState(false)
  useEffect(() => void remoteConfig.pullRemoteConfigData().then(() => setIsReady(true)), [remoteConfig])

  return (
    <BasePage hasAppBar={false} decoration="left">
      {isReady ? (
        <div className={styles.welcome}>
          <div className={styles.floating}>
            <AppLogo size={120} />
          </div>
          <div className={styles.slogans}>
            <h1>{sprintf('intro_welcome_slogan')}</h1>
            <p>{sprintf('intro_welcome_slogan_sub')}</p>
          </div>
          <Button begins className={styles.start} onClick={() => void navigator.navigateTo('/welcome/questions')}>
            {sprintf('Get Started')}
          </Button>
        </div>
      ) : (
        <div className={styles.splash}>
          <AppLogo size={120} />
          <h1>{'Tavrino Pro'}</h1>
        </div>
      )}
    </BasePage>
  )
}
