import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import { useIsMounted, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Clipboard } from '#/platform/Clipboard'
import { ShareSheet } from '#/platform/ShareSheet'
import { saveFile } from '#/platform/saveFile'
import type { ViewPicture } from '#/ui/picture'
import { Toasts } from '#/ui/toast'

interface SharedPicture {
  readonly picture: ViewPicture
  /** Of the file, without its ending. */
  readonly name: string
}

interface SharedLink {
  readonly title: string
  /** Where the picture's code leads. */
  readonly link: string
}

/** Puts pictures among the learner's own, and hands them or their links to other apps. */
export function useSharing() {
  const sprintf = useSprintf()
  const clock = useService(Clock)
  const sheet = useService(ShareSheet)
  const clipboard = useService(Clipboard)
  const { showToast } = useService(Toasts)
  const isMounted = useIsMounted()
  const tell: typeof showToast = (message) => isMounted.current && showToast(message)

  const draw = async ({ picture, name }: SharedPicture): Promise<File | undefined> => {
    try {
      return new File([await picture.draw()], `${name}_${clock.now()}.png`, { type: 'image/png' })
    } catch (exception) {
      logHandle(exception, 'Error generating image')
      tell(sprintf('Save failed, please try again.'))
      return undefined
    }
  }
  return {
    async savePicture(shared: SharedPicture) {
      const file = await draw(shared)
      if (!file) return
      saveFile(file, file.name)
      tell(sprintf('Picture has been successfully saved to the album.'))
    },

    /** Where the system has no share sheet, the picture is saved, and its link copied to go with it. */
    async sharePicture({ title, link, ...shared }: SharedPicture & SharedLink) {
      const file = await draw(shared)
      if (!file || (await sheet.share({ title, text: title, file }))) return
      saveFile(file, file.name)
      const isCopied = await clipboard.copy(link)
      tell(sprintf(isCopied ? 'Picture saved and link copied.' : 'Picture has been successfully saved to the album.'))
    },

    async shareLink({ title, link }: SharedLink) {
      const text = `${title}\n${link}`
      if (await sheet.share({ title, text })) return
      if (await clipboard.copy(text)) tell(sprintf('Copied to clipboard'))
    },
  }
}
