import { Clock } from '#/base/Clock'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { LineIcon, signs } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { openWebPage } from '#/views/web/openWebPage'
import { EmailLoginPage } from './EmailLoginPage'
import styles from './LoginPage.module.css'

/** Where everybody begins who signs in. */
export function LoginPage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { privacyPolicyUrl, userProtocolUrl } = useStore(useService(ProfileStore), ({ appConfigInfo }) => appConfigInfo)
  const year = new Date(useService(Clock).now()).getFullYear()

  return (
    <BasePage title={sprintf('Login or Register')} leading={<BackIconPanel />}>
      <div className={styles.entry}>
        <img className={styles.logo} src="/assets/images/img_logo_no_padding.webp" alt="" draggable={false} />
        <h2 className={styles.name}>{'Tavrino Pro'}</h2>
        <p className={styles.invitation}>{sprintf('Get started with Brinmoor Account')}</p>
        <p className={styles.description}>{sprintf('Get Started Description')}</p>
        <Button className={styles.way} onClick={() => void navigator.pushNewPage(<EmailLoginPage />)}>
          <LineIcon path={signs.envelope} size={18} />
          {sprintf('Continue with Email')}
        </Button>
        {/* Its place is kept, and nobody is offered it yet. */}
        <Button
          variant="text"
          className={`${styles.way} ${styles.later}`}
          onClick={() => void navigator.navigateTo('/login/username')}
        >
          {sprintf('Sign in with Username')}
        </Button>
        <p className={styles.consent}>
          <span>{sprintf('By continuing, you agree to our')}</span>
          <button
            type="button"
            className={CommonStyle.touchTarget}
            onClick={() => openWebPage(navigator, sprintf('Privacy Policy'), privacyPolicyUrl)}
          >
            {sprintf('Privacy Policy')}
          </button>
          <span>{sprintf('consent.and')}</span>
          <button
            type="button"
            className={CommonStyle.touchTarget}
            onClick={() => openWebPage(navigator, sprintf('User Protocols'), userProtocolUrl)}
          >
            {sprintf('Terms of Use')}
          </button>
        </p>
        <small className={styles.maker} dir="ltr">{`${year} Brinmoor`}</small>
      </div>
    </BasePage>
  )
}
