import { utf8Encode } from '#/base/encoding'
import type { Navigator } from '#/ui/navigator'

/** Shows a page of the web inside the app. */
export const openWebPage = (navigator: Pick<Navigator, 'navigateTo'>, title: string, url: string) =>
  void navigator.navigateTo(`/web?title=${utf8Encode(title)}&url=${utf8Encode(url)}`)
