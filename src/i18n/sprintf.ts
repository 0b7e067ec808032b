import { perLanguage } from '#/base/text/perLanguage'

export type Argument = string | number | null | undefined

/**
 * Puts the arguments in the place of "%s" or of "%1s" to "%9s". A lone placeholder takes the first argument whatever its
 * number; where several are and one is "%s", every "%s" takes the first one. Texts with more than one value therefore
 * number them.
 */
export function fillPlaceholders(template: string, values: readonly Argument[], language = 'en'): string {
  const text = template.includes('|') ? chooseForms(template, values, language) : template
  const placeholders = text.match(/%\d?s/g)
  if (!placeholders || values.length === 0) return text
  const value = (index: number) => String(values[index] ?? '')

  const [only] = placeholders
  if (placeholders.length === 1 && only) return text.replace(only, () => value(0))
  if (placeholders.includes('%s')) return text.replaceAll('%s', () => value(0))
  return text.replace(/%(\d)s/g, (_, digit) => value(Number(digit) - 1))
}

const categories = ['zero', 'one', 'two', 'few', 'many', 'other'] as const
const pluralRules = perLanguage((language) => {
  const rules = new Intl.PluralRules(language)
  const used = new Set(rules.resolvedOptions().pluralCategories)
  return { rules, order: categories.filter((category) => used.has(category)) }
})
const alternatives = /\{([^{}]*\|[^{}]*)\}/g

/**
 * "%s {Wort|Wörter}": picks the form that goes with the number before it, or after it where none comes before. A unit that
 * stands beside its number has no placeholder and goes with the first value. A language lists its forms in the order of
 * `categories`, as far as it has them; the last one serves for all that follow.
 */
function chooseForms(text: string, values: readonly Argument[], language: string): string {
  const { rules, order } = pluralRules(language)
  return text.replace(alternatives, (_, forms: string, position: number) => {
    const number = /%(\d?)s(?!.*%\d?s)/s.exec(text.slice(0, position)) ?? /%(\d?)s/.exec(text.slice(position))
    const isOnly = text.match(/%\d?s/g)?.length === 1
    const value = Number(values[isOnly ? 0 : Number(number?.[1] || 1) - 1] ?? Number.NaN)
    const choices = forms.split('|')
    const index = Number.isNaN(value) ? choices.length - 1 : order.indexOf(rules.select(value))
    return choices[Math.min(index, choices.length - 1)] ?? ''
  })
}
