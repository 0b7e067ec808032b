import { findVerbs, type VerbUse } from '../language/findVerbs'
import type { Word } from '../language/tagger'

/** Each is true of any sentence with such a verb: what it means in a single one, only a reader knows. */
const lessons: Readonly<Record<VerbUse, readonly [name: string, use: string]>> = {
  present: ['一般现在时', '常用来说现在的情况、习惯和一直如此的事，也可以用来讲故事'],
  past: ['一般过去时', '用来说过去的事'],
  future: ['一般将来时', 'will 后面用动词原形，多用来说将来的事'],
  goingTo: ['be going to', '后面用动词原形，用来说打算做的事，或者看来要发生的事'],
  presentProgressive: ['现在进行时', '常用来说现在正在进行的事，也可以说已经安排好的事'],
  pastProgressive: ['过去进行时', '用来说过去某个时候正在进行的事'],
  futureProgressive: ['将来进行时', '用来说将来某个时候正在进行的事'],
  futurePerfect: ['将来完成时', '用来说到将来某个时候已经完成的事'],
  presentPerfect: ['现在完成时', '用来说到现在为止发生过的事，或者从过去持续到现在的情况'],
  presentPerfectProgressive: ['现在完成进行时', '用来说从过去一直持续到现在，或者刚刚还在进行的事'],
  pastPerfect: ['过去完成时', '用来说在过去某个时候之前已经发生的事'],
  pastPerfectProgressive: ['过去完成进行时', '用来说在过去某个时候之前一直在进行的事'],
  passive: ['被动语态', 'be 加过去分词，主语不是做动作的一方，而是动作的对象'],
  usedTo: ['used to', '后面用动词原形，用来说过去经常做、现在不做的事，或者过去的情况'],
  can: ['情态动词 can', '后面用动词原形，表示能、会或可以'],
  could: ['情态动词 could', '后面用动词原形，是 can 的过去式，也用来客气地说，或者说可能的事'],
  should: ['情态动词 should', '后面用动词原形，多表示应该'],
  must: ['情态动词 must', '后面用动词原形，表示必须，或者一定'],
  may: ['情态动词 may', '后面用动词原形，表示可能，或者可以'],
  might: ['情态动词 might', '后面用动词原形，表示可能'],
  modalPerfect: ['情态动词 + have + 过去分词', '用来推测过去的事，或者说过去本来可以、本来应该怎样'],
  unreal: ['虚拟语气', '假设一件过去没有发生的事：if 后面用过去完成时，另一半用 would have 加过去分词'],
  imperative: ['祈使句', '用动词原形开头，用来请别人做事、提建议或者祝愿'],
}

/** Each kind of verb in a sentence once, with the verbs that are of it. */
export function explainVerbs(words: readonly Word[]): string[] {
  const verbs = new Map<VerbUse, Set<string>>()
  for (const { words: text, use } of findVerbs(words)) verbs.set(use, (verbs.get(use) ?? new Set()).add(`**${text}**`))
  return [...verbs].map(([use, texts]) => `${[...texts].join('、')}：${lessons[use].join('，')}。`)
}

const aboutGrammar = /^(?:what(?:'s| is| are)|when|how|explain)\b|什么|怎么|解释|讲/i
const englishNames: Partial<Record<VerbUse, RegExp>> = {
  presentPerfectProgressive: /present perfect (?:progressive|continuous)/i,
  pastPerfectProgressive: /past perfect (?:progressive|continuous)/i,
  presentPerfect: /present perfect/i,
  pastPerfect: /past perfect/i,
  presentProgressive: /present (?:progressive|continuous)/i,
  pastProgressive: /past (?:progressive|continuous)/i,
  present: /(?:simple present|present simple)/i,
  past: /(?:simple past|past simple)/i,
  future: /(?:simple future|future simple|future tense)/i,
  passive: /passive/i,
  imperative: /imperative/i,
}

/** For a learner who asks what a tense is for. */
export function explainTense(question: string): string | undefined {
  if (!aboutGrammar.test(question)) return undefined
  const uses = Object.keys(lessons) as VerbUse[]
  const named = uses.filter((use) => !use.startsWith('modal') && question.includes(lessons[use][0]))
  const use =
    named.sort((one, other) => lessons[other][0].length - lessons[one][0].length)[0] ??
    (Object.keys(englishNames) as VerbUse[]).find((use) => englishNames[use]?.test(question))
  return use && `**${lessons[use][0]}**：${lessons[use][1]}。`
}
