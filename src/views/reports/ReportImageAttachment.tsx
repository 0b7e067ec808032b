import { useFileAddress, useIsMounted } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Icon } from '#/ui/icon'
import styles from './ReportImageAttachment.module.css'
import { useReportImagePicker } from './useReportImagePicker'

interface ReportImageAttachmentProps {
  image: File | null
  onChange: (image: File | null) => void
  /** While the report is on its way, the picture stays as it is. */
  isBusy: boolean
}

/** The picture that goes with a report, or the place to add one. */
export function ReportImageAttachment({ image, onChange, isBusy }: ReportImageAttachmentProps) {
  const sprintf = useSprintf()
  const pickReportImage = useReportImagePicker()
  const isMounted = useIsMounted()
  const address = useFileAddress(image)

  const pick = async () => {
    const picked = await pickReportImage()
    if (picked && isMounted.current) onChange(picked)
  }
  return (
    <div className={styles.attachment}>
      <button
        type="button"
        className={styles.tile}
        aria-label={sprintf('Add Image')}
        disabled={isBusy}
        onClick={() => void pick()}
      >
        {address ? <img src={address} alt="" /> : <Icon name="iconPicture" size={28} />}
      </button>
      {image && (
        <button
          type="button"
          className={styles.remove}
          aria-label={sprintf('Remove')}
          disabled={isBusy}
          onClick={() => onChange(null)}
        >
          <span />
        </button>
      )}
    </div>
  )
}
