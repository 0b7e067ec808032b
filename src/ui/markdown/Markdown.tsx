import type { Nodes } from 'mdast'
import { fromMarkdown } from 'mdast-util-from-markdown'
import { gfmFromMarkdown } from 'mdast-util-gfm'
import { cjkFriendlyExtension } from 'micromark-extension-cjk-friendly'
import { gfmStrikethroughCjkFriendly } from 'micromark-extension-cjk-friendly-gfm-strikethrough'
import { gfm } from 'micromark-extension-gfm'
import { createElement, type ReactNode, useMemo } from 'react'
import styles from './Markdown.module.css'

const options = {
  // Without the two for Chinese, "**重点。**然后" keeps its asterisks.
  extensions: [gfm(), cjkFriendlyExtension(), gfmStrikethroughCjkFriendly()],
  mdastExtensions: [gfmFromMarkdown()],
}

const tags: Partial<Record<Nodes['type'], string>> = {
  paragraph: 'p',
  strong: 'strong',
  emphasis: 'em',
  delete: 'del',
  blockquote: 'blockquote',
  listItem: 'li',
  tableRow: 'tr',
  tableCell: 'td',
  thematicBreak: 'hr',
  break: 'br',
  inlineCode: 'code',
}

function draw(node: Nodes, key?: number): ReactNode {
  const children = () => ('children' in node ? node.children.map(draw) : undefined)
  switch (node.type) {
    case 'text':
    case 'html': // stays text, whoever wrote it
      return node.value
    case 'heading':
      return createElement(`h${node.depth}`, { key }, children())
    case 'list':
      return createElement(node.ordered ? 'ol' : 'ul', { key, start: node.start ?? undefined }, children())
    case 'table':
      return (
        <table key={key}>
          <tbody>{children()}</tbody>
        </table>
      )
    case 'code':
      return <pre key={key}>{node.value}</pre>
    case 'image':
      return node.alt
    case 'link':
      return <span key={key}>{children()}</span>
    default: {
      const tag = tags[node.type]
      return tag && createElement(tag, { key }, 'value' in node ? node.value : children())
    }
  }
}

interface MarkdownProps {
  text: string
  className?: string
}

/**
 * A formatted text. Line breaks stay as they are written, and HTML is text like any other. The parser weighs 28 KB: only
 * pages that are loaded lazily may use it.
 */
export function Markdown({ text, className = '' }: MarkdownProps) {
  const blocks = useMemo(() => fromMarkdown(text, options).children.map(draw), [text])
  return (
    <div dir="auto" className={`${styles.text} ${className}`}>
      {blocks}
    </div>
  )
}
