import type { Ref } from 'react'
import { useSprintf } from '#/i18n/react'
import type { Invitation } from '#/model/account/Invitation'
import { BrandedCode } from './BrandedCode'
import styles from './InvitationPoster.module.css'

interface InvitationPosterProps {
  ref: Ref<HTMLDivElement>
  invitation: Invitation
}

const mostTexts = 6

/** The card by which a learner invites others. It looks the same in every theme. */
export function InvitationPoster({ ref, invitation }: InvitationPosterProps) {
  const sprintf = useSprintf()
  return (
    <div ref={ref} className={styles.poster}>
      <div className={styles.card}>
        <p className={styles.heading}>{sprintf('Learn English with me')}</p>
        <div className={styles.panel}>
          <div className={styles.texts}>
            {invitation.textPairs.slice(0, mostTexts).map(({ text, translated }) => (
              <div key={text}>
                <p lang="en">{text}</p>
                <p dir="auto">{translated}</p>
              </div>
            ))}
          </div>
        </div>
        <img className={styles.sprout} src="/assets/images/img_invitation_1.webp" alt="" />
        <svg className={styles.signs} viewBox="0 0 331 556" aria-hidden="true">
          <path d="M265 95c1.6 10 5 13.4 15 15-10 1.6-13.4 5-15 15-1.6-10-5-13.4-15-15 10-1.6 13.4-5 15-15z" />
          <circle cx="297" cy="46" r="6" />
          <path d="M303 446a10 10 0 1 1-10 10v-10z" />
        </svg>
        <div className={styles.code}>
          <BrandedCode link={invitation.referralLink} />
        </div>
        <p className={styles.brand} lang="en">
          {'Tavrino Pro'}
        </p>
      </div>
    </div>
  )
}
