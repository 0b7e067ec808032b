import type { Nodes } from 'mdast'
import { parseMarkdown } from './GrowingMarkdown'

const lines = ['paragraph', 'heading', 'listItem', 'blockquote', 'code', 'thematicBreak', 'break']

function collect(node: Nodes): string {
  const text =
    node.type === 'image'
      ? (node.alt ?? '')
      : 'children' in node
        ? node.children.map(collect).join('')
        : 'value' in node
          ? node.value
          : ''
  return lines.includes(node.type) ? `${text}\n` : text
}

/** What a learner copies: the words without the marks. */
export const markdownToPlainText = (text: string): string =>
  parseMarkdown(text)
    .map(collect)
    .join('')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
