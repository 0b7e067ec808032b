import { logHandle } from '#/base/log'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { shrinkImage } from '#/platform/shrinkImage'
import { Toasts } from '#/ui/toast'
import { useImagePicker } from '#/views/pictures/useImagePicker'

const supported = /\.(jpe?g|png|webp)$/i
const limits = { width: 1600, height: 1600, quality: 0.85 }
const maxBytes = 5 * 1024 * 1024

/** Lets the learner choose or take a picture, small enough to send. Nothing when there is none; a toast says why. */
export function useReportImagePicker() {
  const sprintf = useSprintf()
  const pick = useImagePicker()
  const { showToast } = useService(Toasts)

  return async (): Promise<File | undefined> => {
    try {
      const file = await pick(sprintf('Add Image'))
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
