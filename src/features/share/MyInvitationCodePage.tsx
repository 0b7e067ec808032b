import { useEffect } from 'react'
import { utf8Encode } from '#/base/encoding'
import { useService, useStore } from '#/base/react'
import { toMaskStr } from '#/base/text/toMaskStr'
import { useSprintf } from '#/i18n/react'
import { MyInvitation } from '#/model/account/MyInvitation'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Arrow, Icon } from '#/ui/icon'
import { StatusView } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Figures } from '#/ui/panel'
import { TextCopier } from '#/ui/toast'
import { useArticleCreation } from '#/views/articles/useArticleCreation'
import { InvitationShareDialog } from './InvitationShareDialog'
import styles from './MyInvitationCodePage.module.css'

/** The learner's code and link to invite others, and how many have come. */
export function MyInvitationCodePage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { toCopyText } = useService(TextCopier)
  const mine = useService(MyInvitation)
  const { status, invitation } = useStore(mine, (state) => state)
  useEffect(() => void mine.load(), [mine])

  const title = sprintf('Invite Friends')
  const invite = () => void navigator.open({ kind: 'popup', content: <InvitationShareDialog /> })
  return (
    <BasePage title={title} leading={<BackIconPanel />}>
      <StatusView status={status} onRetry={() => void mine.load()}>
        {invitation && (
          <div className={styles.page}>
            <AudioAdvertisement />
            <section aria-labelledby="invitation-stats">
              <div className={styles.heading}>
                <h2 id="invitation-stats">{sprintf('Invitation Stats')}</h2>
                {invitation.statInfoUrl && (
                  <button
                    type="button"
                    className={`${CommonStyle.touchTarget} ${styles.more}`}
                    onClick={() => void navigator.navigateTo(`/web?url=${utf8Encode(invitation.statInfoUrl ?? '')}`)}
                  >
                    {sprintf('View More')}
                    <Arrow />
                  </button>
                )}
              </div>
              <Figures
                figures={{
                  [sprintf('Referrals')]: invitation.referrals,
                  [sprintf('VIP Referrals')]: invitation.vipReferrals,
                }}
                className={styles.figures}
              />
            </section>
            <section aria-labelledby="invitation-code">
              <div className={styles.heading}>
                <h2 id="invitation-code">{title}</h2>
              </div>
              <div className={styles.rows}>
                {(
                  [
                    ['Referral Code', invitation.referralCode],
                    ['Referral Link', invitation.referralLink],
                  ] as const
                ).map(([label, text]) => (
                  <button
                    key={label}
                    type="button"
                    className={`${CommonStyle.pressable} ${styles.row}`}
                    onClick={() => void toCopyText(text)}
                  >
                    <span>{sprintf(label)}</span>
                    <span className={styles.value}>
                      <bdi>{toMaskStr(text)}</bdi>
                      <Icon name="copy" size={18} label={sprintf('Copy')} />
                    </span>
                  </button>
                ))}
              </div>
            </section>
            <Button onClick={invite}>{title}</Button>
          </div>
        )}
      </StatusView>
    </BasePage>
  )
}

/** Leads to an article of the learner's own, which a voice reads. */
function AudioAdvertisement() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const articles = useService(StudyArticleProvider)
  const createArticle = useArticleCreation()
  const create = async () => {
    if (!(await createArticle())) return
    void articles.limitTo({ filterType: 'create' })
    void navigator.navigateTo('/articles')
  }
  return (
    <div className={styles.advertisement}>
      <img src="/assets/images/img_invitation_1.webp" alt="" />
      <h2>{sprintf('AI Custom Audio')}</h2>
      <p>{sprintf('Learn English anytime, anywhere with AI voice')}</p>
      <button type="button" className={`${CommonStyle.pressable} ${styles.create}`} onClick={() => void create()}>
        <svg width="10" height="12" viewBox="0 0 10 12" aria-hidden="true">
          <path d="M1 1l8 5-8 5z" fill="currentColor" stroke="currentColor" strokeLinejoin="round" />
        </svg>
        {sprintf('Create Audio')}
      </button>
    </div>
  )
}
