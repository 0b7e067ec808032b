import { expect, test } from 'vitest'
import { discuss } from './discuss'

const text = {
  title: 'The Red Kite',
  titleZh: '红风筝',
  sentences: [
    ['Mia has a red kite.', '米娅有一只红风筝。'],
    ['"The string breaks!" says Mia.', '“线断了！”米娅说。'],
    ['She was reluctant to go home.', ''],
  ],
} as const

/** As a learner sees it: cards as ▸ with their Chinese, chips as ‹›. */
const ask = (question: string) =>
  discuss(question, text, 'A1')
    .replace(/\[([^\]]+)\]\(sentence:[^)]*?(?:&translation=([^)]*))?\)/g, (_, english, chinese = '') =>
      `▸ ${english} ${decodeURIComponent(chinese)}`.trim(),
    )
    .replace(/\[([^\]]+)\]\(dict[^)]*\)/g, '‹$1›')

test.each([
  [
    'a sentence, with the Chinese of the article',
    text.sentences[0][0],
    /^▸ Mia has a red kite\. 米娅有一只红风筝。\n.*‹kite› n. 风筝/s,
  ],
  ['one that quotes somebody', text.sentences[1][0], /^▸ "The string breaks!" says Mia\. “线断了！”米娅说。\n/],
  ['one without Chinese, and says so', text.sentences[2][0], /没有现成的译文。\n.*‹reluctant› adj. 不情愿的/s],
  ['a tense once', 'It lives in the sea and is usually shy.', /^\*\*lives\*\*、\*\*is\*\*：一般现在时/m],
  ['an idiom in any form', 'It’s raining cats and dogs.', /rain cats and dogs.* 下倾盆大雨/],
  ['no name', 'Ben and Rose read the paper.', /^(?!.*‹rise›)(?!.*Rose\*\*)/s],
  ['only what is sure', 'A little bird looks at it.', /^(?!.*一点儿).*\*\*looks\*\*：一般现在时/s],
])('explains %s', (_, sentence, answer) => {
  expect(ask(`Please help me understand "${sentence}"`)).toMatch(answer)
})

test.each([
  ['What does "kite" mean?', /^‹kite› n\. 风筝/],
  ['kite', /^‹kite› n\. 风筝/],
  ['风筝用英语怎么说？', /^‹kite›/],
  ['解释一下第一句', /^▸ Mia has a red kite\. 米娅有一只红风筝。/],
  ['翻译全文', /^▸ Mia has.*\n▸ "The string.*\n▸ She was reluctant/],
  ['最后一句是什么意思？', /^▸ She was reluctant(?!.*\*\*go\*\*)/s],
  ['has和have有什么区别？', /^has 和 have 是同一个词.*‹have›/s],
  ['the string breaks', /^▸ "The string breaks!" says Mia\./],
  ['Please summarize this article.', /^我没有连接 AI 模型，写不了概要.*共 3 句.*▸ Mia has a red kite/s],
  ['Who is reluctant to go?', /^我没有连接 AI 模型，回答不了这个问题.*▸ She was reluctant to go home/s],
  ['作者想说什么？', /^我没有连接 AI 模型，回答不了这个问题/],
])('%s: says what it knows, and what it can’t', (question, answer) => {
  expect(ask(question)).toMatch(answer)
})
