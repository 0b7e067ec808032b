import { logHandle } from '#/base/log'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { pickImage } from '#/platform/pickImage'
import { shrinkImage } from '#/platform/shrinkImage'
import { Icon } from '#/ui/icon'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'

const supported = /\.(jpe?g|png|webp)$/i
const limits = { width: 1600, height: 1600, quality: 0.85 }
const maxBytes = 5 * 1024 * 1024

/** Lets the learner choose or take a picture, small enough to send. Nothing when there is none; a toast says why. */
export function useReportImagePicker() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const { showToast } = useService(Toasts)

  return async (): Promise<File | undefined> => {
    const source = await sheets.showListOptionsBottomSheet<'gallery' | 'camera'>({
      label: sprintf('Add Image'),
      options: [
        { value: 'gallery', label: sprintf('Choose from Gallery'), icon: <Icon name="iconPicture" size={16} /> },
        { value: 'camera', label: sprintf('Take a Photo'), icon: <Icon name="chat_menu_item_camera" size={16} /> },
      ],
    })
    if (!source) return undefined
    try {
      const file = await pickImage(source)
      if (!file) return undefined
      if (!supported.test(file.name)) showToast(sprintf('Only JPG, PNG, or WebP images are supported.'))
      else {
        const image = await shrinkImage(file, limits)
        if (image.size <= maxBytes) return image
        showToast(sprintf('Image file size cannot exceed 5MB.'))
      }
    } catch (exception) {
      logHandle(exception, 'pickReportImage error')
      showToast(sprintf('Failed to select image'))
    }
    return undefined
  }
}
