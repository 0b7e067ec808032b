import type { RootContent } from 'mdast'
import { fromMarkdown } from 'mdast-util-from-markdown'
import { gfmFromMarkdown } from 'mdast-util-gfm'
import { cjkFriendlyExtension } from 'micromark-extension-cjk-friendly'
import { gfmStrikethroughCjkFriendly } from 'micromark-extension-cjk-friendly-gfm-strikethrough'
import { gfm } from 'micromark-extension-gfm'

const options = {
  // Without the two for Chinese, "**重点。**然后" keeps its asterisks.
  extensions: [gfm(), cjkFriendlyExtension(), gfmStrikethroughCjkFriendly()],
  mdastExtensions: [gfmFromMarkdown()],
}

export const parseMarkdown = (text: string): readonly RootContent[] => fromMarkdown(text, options).children

/** Reads a text that grows. Only its last block can still change, so the others are neither read nor drawn again. */
export class GrowingMarkdown {
  #text = ''
  #blocks: readonly RootContent[] = []

  read(text: string): readonly RootContent[] {
    if (!text.startsWith(this.#text)) {
      this.#text = ''
      this.#blocks = []
    }
    const rest = text.slice(this.#text.length)
    const blocks = parseMarkdown(rest)
    const last = blocks.at(-1)
    if (!last) return this.#blocks
    this.#blocks = [...this.#blocks, ...blocks.slice(0, -1)]
    this.#text += rest.slice(0, last.position?.start.offset)
    return [...this.#blocks, last]
  }
}
