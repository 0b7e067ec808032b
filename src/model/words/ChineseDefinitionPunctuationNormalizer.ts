const fullWidth: Record<string, string> = { ';': '；', ',': '，', ':': '：', '?': '？', '!': '！' }

const address =
  /(?:https?|ftp):\/\/[^\s，。；：！？]+|www\.[^\s，。；：！？]+|[A-Za-z0-9._%+-]+@[A-Za-z0-9.-]+\.[A-Za-z]{2,}/.source
const thousandsSeparator = /(?<=\d),(?=\d)/.source
const chinese = /[\u3400-\u4dbf\u4e00-\u9fff\uf900-\ufaff]/.source
const blanks = /[\t\n\r ]*/.source
const markBesideChinese = `([;,:?!])(?:(?<=${chinese}${blanks}[;,:?!])|(?=${blanks}${chinese}))`

/** What comes first in a place wins, so the marks within addresses and numbers are passed over. */
const marks = new RegExp(`${address}|${thousandsSeparator}|${markBesideChinese}`, 'g')

export const ChineseDefinitionPunctuationNormalizer = {
  /** Writes the punctuation beside Chinese characters in full width, as Chinese readers expect it. */
  normalize: (text: string): string => text.replace(marks, (match, mark) => fullWidth[mark] ?? match),
}
