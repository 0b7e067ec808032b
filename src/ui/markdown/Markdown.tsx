import type { Nodes } from 'mdast'
import { createElement, memo, type ReactNode, useState } from 'react'
import { GrowingMarkdown } from './GrowingMarkdown'
import styles from './Markdown.module.css'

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

/** Draws a link as a button, a card or whatever else, by its address. */
export type DrawLink = (address: string, label: ReactNode) => ReactNode

const drawWords: DrawLink = (_, label) => label

function draw(node: Nodes, drawLink: DrawLink, key?: number): ReactNode {
  const children = () => ('children' in node ? node.children.map((child, at) => draw(child, drawLink, at)) : undefined)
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
      return <span key={key}>{drawLink(node.url, children())}</span>
    default: {
      const tag = tags[node.type]
      return tag && createElement(tag, { key }, 'value' in node ? node.value : children())
    }
  }
}

/** So many blocks are laid out and left behind as one, for each that lies by itself costs something whenever the text grows. */
const sectionLength = 10
/** So many sections fill the screen and what lies around it. */
const nearSections = 4

interface SectionProps {
  blocks: readonly Nodes[]
  drawLink: DrawLink
  /** Whether a text that grows has left it behind: styles may spare the browser what is out of sight. */
  isPassed: boolean
}

const isSameSection = (one: SectionProps, other: SectionProps) =>
  one.isPassed === other.isPassed &&
  one.drawLink === other.drawLink &&
  one.blocks.length === other.blocks.length &&
  one.blocks.every((block, at) => block === other.blocks[at])

const Section = memo(
  ({ blocks, drawLink, isPassed }: SectionProps) => (
    <div className={styles.section} data-passed={isPassed || undefined}>
      {blocks.map((node, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: blocks only join at the end
        <Block key={at} node={node} drawLink={drawLink} />
      ))}
    </div>
  ),
  isSameSection,
)

const Block = memo(({ node, drawLink }: { node: Nodes; drawLink: DrawLink }) => draw(node, drawLink))

interface MarkdownProps {
  /** May grow: what stood there before isn't drawn again. */
  text: string
  className?: string
  /** Links are only words without it. It must stay the same function, or all is drawn again. */
  drawLink?: DrawLink
}

/**
 * A formatted text. Line breaks stay as they are written, and HTML is text like any other. The parser weighs 28 KB: only
 * pages that are loaded lazily may use it.
 */
export function Markdown({ text, className = '', drawLink = drawWords }: MarkdownProps) {
  const [growing] = useState(() => new GrowingMarkdown())
  const blocks = growing.read(text)
  const count = Math.ceil(blocks.length / sectionLength)
  return (
    <div dir="auto" className={`${styles.text} ${className}`}>
      {Array.from({ length: count }, (_, at) => (
        <Section
          // biome-ignore lint/suspicious/noArrayIndexKey: sections only join at the end
          key={at}
          blocks={blocks.slice(at * sectionLength, (at + 1) * sectionLength)}
          drawLink={drawLink}
          isPassed={at < count - nearSections}
        />
      ))}
    </div>
  )
}
