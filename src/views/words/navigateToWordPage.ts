import { utf8Encode } from '#/base/encoding'
import { normalizeENPunctuation } from '#/base/text/normalizeENPunctuation'
import type { Navigator } from '#/ui/navigator'

/** The one way to open the page of a word. */
export function navigateToWordPage(
  navigator: Pick<Navigator, 'navigateTo'>,
  word: string,
  options?: Parameters<Navigator['navigateTo']>[1],
) {
  const name = normalizeENPunctuation(word.trim())
  if (name) void navigator.navigateTo(`/word?word=${utf8Encode(name)}`, options)
}
