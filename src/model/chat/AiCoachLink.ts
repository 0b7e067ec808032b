/** A link of the coach's own: a sentence to hear and keep, a word to look up, or a text to send. */
export interface AiCoachLink {
  readonly scheme: 'sentence' | 'dict.word' | 'send'
  readonly value: string
  /** Only of a sentence. */
  readonly translation?: string
}

const values = { sentence: 'text', 'dict.word': 'word', send: 'text' } as const
const pattern = /^(sentence|dict\.word|send):\/\/([^/?#]*)\?([^#]*)$/

function decode(query: string, name: string): string {
  const [, value = ''] = new RegExp(`(?:^|&)${name}=([^&]*)`).exec(query) ?? []
  return decodeURIComponent(value.replaceAll('+', ' '))
}

export const AiCoachLink = {
  /** Nothing for any other link, and for one that is damaged. */
  tryParse(target: string): AiCoachLink | undefined {
    const [, scheme, host, query = ''] = pattern.exec(target) ?? []
    if (!scheme || host !== (scheme === 'sentence' ? 'tap' : '')) return undefined
    // Renderers of Markdown may have encoded the signs of the encoding once more.
    const once =
      /%25[\dA-F]{2}/i.test(query) && !/%(?!25)[\dA-F]{2}/i.test(query) ? query.replaceAll('%25', '%') : query
    try {
      const value = decode(once, values[scheme as AiCoachLink['scheme']])
      const translation = scheme === 'sentence' && decode(once, 'translation')
      return value ? { scheme: scheme as AiCoachLink['scheme'], value, ...(translation && { translation }) } : undefined
    } catch {
      return undefined
    }
  },
}
