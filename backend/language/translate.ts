import { findSentence } from './entries'
import { findExpression } from './findExpression'
import { findWord, meaningsOf } from './knowledge'
import { readWords } from './tagger'

/** Words whose meaning in the dictionary misleads in a row of words. Some have no word of their own in Chinese. */
const plain = new Map<string, string>()
for (const word of "a an the to of do does did is are am was were be been being it's there there's".split(' '))
  plain.set(word, '')
for (const pair of `i=我 me=我 you=你 he=他 him=他 she=她 her=她 we=我们 us=我们 they=他们 them=他们 it=它 my=我的 your=你的
  his=他的 our=我们的 their=他们的 its=它的 who=谁 what=什么 where=哪里 when=时候 how=怎么 why=为什么 which=哪个 that=那
  this=这 these=这些 those=那些 not=不 no=没有 and=和 but=但是 or=或者 so=所以 because=因为 if=如果 than=比 as=像 in=在 at=在
  on=在 by=由 with=和 for=为了 from=从 about=关于 will=会 would=会 can=能 could=能 should=应该 must=必须 may=可能 have=有
  has=有 had=有 very=很 all=都 some=一些 nobody=没有人 everyone=每个人 something=某事 nothing=没有什么`.split(/\s+/)) {
  const [english = '', chinese = ''] = pair.split('=')
  plain.set(english, chinese)
}

/** Chinese for each word in the order of the English ones. It helps to understand, and isn't a translation. */
export function wordByWord(sentence: string): string {
  const words = readWords(sentence)
  const chinese: string[] = []
  let next = 0
  for (const [at, { normal, base, kind, text }] of words.entries()) {
    if (at < next || kind === 'PUNCT') continue // a part of the last expression
    const expression = findExpression(words, at)
    if (expression) chinese.push(expression.chinese.split(/[；，\n]/)[0] ?? '')
    else if (kind !== 'AUX' || plain.has(normal))
      chinese.push(
        plain.get(normal) ??
          meaningsOf(kind === 'VERB' ? base : normal, kind)
            .slice(0, 2)
            .join('/') ??
          text,
      )
    next = at + (expression?.length ?? 1)
  }
  return chinese.filter(Boolean).join(' ')
}

/** Chinese for a word or a sentence. An unknown sentence gets that of its words, and says so. */
export function translate(text: string): string | undefined {
  if (!/\s/.test(text.trim())) return findWord(text.trim())?.chinese
  return findSentence(text) ?? `逐词：${wordByWord(text)}`
}
