const english: Readonly<Record<string, string>> = {
  '，': ',',
  '。': '.',
  '．': '.',
  '！': '!',
  '？': '?',
  '；': ';',
  '：': ':',
}

/** After an English word or what closes it, and not before Chinese. A space may be missing behind it. */
const mark = /(?<=[a-z\d][”’"')]?)([，。．！？；：,;])(?!\s*\p{Script=Han})(?=([“‘]?[a-z\d])?)/giu

/**
 * Chinese keyboards write "Hello，everyone！I'm Li Lei．", which is a single word to whoever looks for words and sentences. The
 * marks of a Chinese text stay.
 */
export const toEnglishMarks = (text: string): string =>
  text.replace(mark, (_, sign: string, next: string | undefined, at: number) => {
    const isNumber = /\d/.test(text.charAt(at - 1)) && /\d/.test(next ?? '') // "10:30"
    return (english[sign] ?? sign) + (next && !isNumber ? ' ' : '')
  })
