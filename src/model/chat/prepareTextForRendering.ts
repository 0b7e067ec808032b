import { AiCoachLink } from './AiCoachLink'

/** What models write as HTML although they were asked for Markdown. */
const tags: readonly [RegExp, string | ((all: string, text: string) => string)][] = [
  [/<h([1-6])>\s*/gi, (_, depth) => `\n\n${'#'.repeat(Number(depth))} `],
  [/<li>\s*/gi, '\n- '],
  [/<br\s*\/?>/gi, '\n'],
  [/<\/?(?:p|ul|ol)>|<\/(?:h[1-6]|li)>/gi, '\n'],
  [/<\/?(?:strong|b)>/gi, '**'],
  [/<\/?(?:em|i)>/gi, '*'],
]

const unfinishedLink = /\[[^\][\n]*(?:\](?:\([^)\s]*)?)?$/

/** The text of a message as it is drawn; while it still grows, without the half link at its end. */
export function prepareTextForRendering(text: string, isActiveStream: boolean): string {
  const inMarkdown = text.includes('<')
    ? tags.reduce((result, [tag, sign]) => result.replace(tag, sign as string), text)
    : text
  const plain = inMarkdown.replace(/\[[^\][\n]*\]\(send:\/\/[^)\s]*\)[^\S\n]*/g, '').replace(/\n{3,}/g, '\n\n')
  return isActiveStream ? plain.replace(unfinishedLink, '') : plain
}

const coachLink = /\[[^\][\n]+\]\(((?:sentence|dict\.word):\/\/[^)\s]*)\)/g
const codeFence = /(?:^|\n) {0,3}(?:`{3,}|~{3,})/
const bullet = '[·•‧⁃・⋅∘․-]'
const bulletAlone = new RegExp(`^\\s*${bullet}\\s*$`)
const bulletBeforeSentence = new RegExp(`^${bullet}\\s*(?=\\[[^\\][\\n]+\\]\\(sentence://)`)

export const hasInteractiveSchemeLinks = (text: string): boolean =>
  [...text.matchAll(coachLink)].some(([, target = '']) => AiCoachLink.tryParse(target))

/** One paragraph for each line, so that cards stand on lines of their own. Texts without links, or with code, stay. */
export function normalizeLineBreaksToParagraphs(text: string): string {
  if (!hasInteractiveSchemeLinks(text) || codeFence.test(text)) return text
  return text
    .split('\n')
    .map((line) => line.trimEnd())
    .filter((line) => line && !bulletAlone.test(line))
    .map((line) => line.replace(bulletBeforeSentence, ''))
    .join('\n\n')
}
