import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { pickImage } from '#/platform/pickImage'
import { Icon } from '#/ui/icon'
import { Sheets } from '#/ui/sheet'

/** Lets the learner choose a picture or take one. Nothing when they do neither. */
export function useImagePicker() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  return async (label: string): Promise<File | undefined> => {
    const source = await sheets.showListOptionsBottomSheet<'gallery' | 'camera'>({
      label,
      options: [
        { value: 'gallery', label: sprintf('Choose from Gallery'), icon: <Icon name="iconPicture" size={16} /> },
        { value: 'camera', label: sprintf('Take a Photo'), icon: <Icon name="chat_menu_item_camera" size={16} /> },
      ],
    })
    return source && pickImage(source)
  }
}
