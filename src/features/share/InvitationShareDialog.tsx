import { useState } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { MyInvitation } from '#/model/account/MyInvitation'
import { CloseIconPanel, Modal } from '#/ui/page'
import { ViewPicture } from '#/ui/picture'
import { InvitationPoster } from './InvitationPoster'
import styles from './InvitationShareDialog.module.css'
import { SaveAction, ShareAction } from './PictureAction'
import { useSharing } from './useSharing'

/** The learner's invitation as a card to post. */
export function InvitationShareDialog() {
  const sprintf = useSprintf()
  const invitation = useStore(useService(MyInvitation), (state) => state.invitation)
  const [picture] = useState(() => new ViewPicture())
  const { savePicture, sharePicture } = useSharing()
  const title = sprintf('Invite Friends')
  const name = 'share_preview'
  if (!invitation) return null
  return (
    <Modal label={title} barrierColor="var(--invitation-barrier)" className={styles.dialog}>
      <div className={styles.frame}>
        <InvitationPoster ref={picture.follow} invitation={invitation} />
      </div>
      <div className={styles.actions}>
        <SaveAction onClick={() => void savePicture({ picture, name })} />
        <ShareAction
          onClick={() =>
            void sharePicture({
              picture,
              name,
              title: sprintf('Learn English with me'),
              link: invitation.referralLink,
            })
          }
        />
      </div>
      <CloseIconPanel color="var(--on-photo)" size={32} />
    </Modal>
  )
}
