import { improve } from '../language/improve'

/** A correction as the learner reads it. */
export const describe = ({ wrong, right, reason }: { wrong: string; right: string; reason: string }) =>
  `${wrong} → **${right}**：${reason}`

const wishes = [
  /^(?:can|could|would|will|please|help|is|are)\b.*\b(?:correct|check|right|wrong|mistakes?|grammar)\b[^:：]*[:：]\s*(.+)$/is,
  /^(?:is|are) ["“](.+)["”] (?:correct|right|wrong|ok|good english)\b/is,
  /(?:改|纠正|检查|看看|对吗|对不对|有错吗|有没有错|正确吗)[^a-z]*([a-z][^\p{Script=Han}]*)$/isu,
  /["“]?([a-z][^"”\p{Script=Han}]+?)["”]?\s*(?:这句话?|这样说)?(?:对吗|对不对|有错吗|有没有错|正确吗)/isu,
]

/** For a learner who asks whether a sentence is right. */
export function correct(text: string): string | undefined {
  const asked = wishes.map((wish) => wish.exec(text)?.[1]?.trim()).find((sentence) => sentence && /\s/.test(sentence))
  if (!asked) return undefined
  const { text: better, changes } = improve(asked.replace(/^["“]|["”]$/g, ''))
  if (changes.length === 0) return '这句话里我没有发现有把握的错误，但这不代表全对。'
  // No card to hear and keep: the sentence may hold mistakes that no rule knows.
  return [...changes.map(describe), `改好以后：${better}`, '我只改有把握的地方，其他地方不一定都对。'].join('\n')
}
