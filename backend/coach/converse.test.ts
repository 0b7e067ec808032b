import { expect, test } from 'vitest'
import { improve } from '../language/improve'
import { findWord } from '../language/knowledge'
import { converse } from './converse'
import { followUps } from './followUps'
import { withLinks, withoutLinks } from './links'
import { type Memory, nothingYet } from './Memory'
import { talks } from './talks'

/** What the coach says to each of these, as a learner sees it: cards as ▸, chips as ‹›. */
function talk(...texts: readonly string[]): string[] {
  let memory: Memory = nothingYet
  return texts.map((text) => {
    const [answer, next] = converse(text, memory, 'B1')
    memory = next
    return answer.replace(/\[([^\]]+)\]\(sentence:[^)]*\)/g, '▸ $1').replace(/\[([^\]]+)\]\(dict[^)]*\)/g, '‹$1›')
  })
}

test('leads through a talk, and takes the way that the answers lead', () => {
  const [menu, drink, size, food, cake] = talk('菜单', '5', 'A coffee, please.', 'Large', 'What do you recommend?')
  expect(menu).toContain('5\u00A0在咖啡馆')
  expect(drink).toContain('▸ Good morning! What would you like to drink?')
  expect(size).toMatch(/^▸ Sure. Small or large\?/)
  expect(food).toMatch(/^▸ Would you like something to eat/)
  expect(cake).toMatch(/^▸ The apple cake is fresh today/)
})

test('helps out, explains, and goes on with the same question', () => {
  const [, help, word, chinese, sentence] = talk(
    'Hello',
    'I don’t know.',
    'What does reluctant mean?',
    '迟到用英语怎么说？',
    'Please help me understand "If I had known, I would have taken the train."',
  )
  expect(help).toContain('▸ I went to Chengdu')
  expect(word).toMatch(/^‹reluctant› adj\. 不情愿的.*我们继续：\n▸ Where did you go on your last trip\?/s)
  expect(chinese).toMatch(/^‹late› \*\*be late for\*\*/)
  expect(sentence).toMatch(/\*\*had known\*\*、\*\*would have taken\*\*：虚拟语气/)
})

test('helps with the question that was asked last, also when it was about the answer before', () => {
  const [question, help, next, first] = talk(
    'Hello',
    'I have went to Japan last year.',
    'Help me answer, please.',
    'It is cold.',
    'help',
  ).slice(1)
  expect(question).toMatch(/have went → \*\*I went.*▸ What is Japan like/s)
  expect(help).toContain('▸ It is usually warm')
  expect(next).toMatch(/^▸ /)
  expect(first).not.toContain('warm')
})

test('asks on about what a beginner tells, and keeps hard talks for those who want them', () => {
  const begin = (text: string) => converse(text, nothingYet, 'A2')[0]
  expect(begin('My teacher is very kind.')).toContain('Can you tell me more about it?')
  expect(begin('My family is very big.')).toContain('（A1）')
  expect(begin('school')).toContain('（C1）')
})

test('corrects also what leads to a talk, and knows thanks and farewells', () => {
  const [first, thanks, bye, next] = talk('Last year I go on a trip.', '换个话题', 'Thank you!', 'I’m tired, bye!')
  expect(first).toMatch(/I went.*\n\*\*难忘的旅行\*\*/)
  expect(thanks).toMatch(/^\*\*电影和书\*\*（B1）/)
  expect(bye).toMatch(/^You’re welcome!\n▸ What is the last film/)
  expect(next).toMatch(/^Goodbye!/)
})

test('says so when it has no answer, and never praises', () => {
  const answers = talk('Who made the moon?', 'Hello', 'Who is the best singer of the world?')
  expect(answers[0]).toMatch(/^我只能按规则带你练习.*▸ /s)
  expect(answers[2]).toMatch(/^我只能按规则带你练习/)
  expect(answers.join()).not.toMatch(/great|good job|correct|很好|正确/i)
})

test('asks nobody what they have just said, and knows what isn’t said to answer', () => {
  const answers = talk(
    '1',
    'I am fine, thank you. And you?',
    'I live in Wuhan and I am a nurse.',
    'What does spicy mean?',
    'It has a big lake.',
    'asdf jkl qwer',
    '你是真人吗？',
    '我昨天去了医院',
    'fuck you',
    'I don’t want to live any more, I want to die',
  )
  const expected = [
    /How are you today/,
    /Where do you live/,
    /show a visitor in Wuhan/,
    /辣.*我们继续：\n▸ What would you show a visitor in Wuhan\?$/s,
    /free time/,
    /^这句话我没看懂.*free time/s,
    /not a person.*free time/s,
    /昨天 ‹yesterday›；医院 ‹hospital›/,
    /^抱歉/,
    /12356/,
  ]
  for (const [at, answer] of answers.entries()) expect(answer).toMatch(expected[at] as RegExp)
})

test('asks in right English, and takes a short sentence for one', () => {
  const [, good, job] = talk('1', 'I’m good, how about you?', 'I am an engineer.')
  expect(good).toMatch(/^▸ Where do you live/)
  expect(job).toBe('▸ What does an engineer do all day?')
})

test('takes a story for no wish, and offers another talk to who wants one', () => {
  const [story, plan, film, again] = talk(
    'My boss shouted at me. Then I missed the bus, it was raining, and at home my cat had broken my favourite cup.',
    'I will find a new job.',
    'I can’t say. Let’s talk about movies.',
    '我想聊旅行',
  )
  expect([story, plan]).toEqual(['▸ Can you tell me more about it?', '▸ How do you feel about it now?'])
  expect(film).toMatch(/^\*\*电影和书\*\*/)
  expect(again).toMatch(/^\*\*难忘的旅行\*\*/)
})

test('says whether a sentence is right, as far as it knows', () => {
  const [wrong, right, two] = talk(
    'Can you correct my sentence: He go to school yesterday.',
    'Is “I like tea” correct?',
    'say和tell有什么区别？',
  )
  expect(wrong).toMatch(/\*\*He went to\*\*.*改好以后：He went to school yesterday\.\n/s)
  expect(right).toMatch(/不代表全对/)
  expect(two).toMatch(/‹say› v\. 说.*‹tell› v\. 告诉/s)
})

test.each([
  ['解释一下：He had been waiting for an hour.', /^▸ He had been waiting.*过去完成进行时/s],
  ['What’s the meaning of apple?', /^‹apple› n\. 苹果/],
  ['apple?', /^‹apple›/],
  ['你能用中文解释一下 warranty 吗？', /^‹warranty›/],
  ['warranty', /^‹warranty›/],
  ['turn out to be 是什么意思', /^‹turn out›/],
  ['reluctent是什么意思', /^我的词典里没有 reluctent。你是不是想问 reluctant？\n‹reluctant›/],
  ['How do I say 我很好?', /I'm fine/],
  ['怎么说“谢谢”', /^‹thanks›/],
  ['这是什么意思？', /^这个问题的意思是：你上次旅行去了哪里？/],
  ['你觉得呢？', /^我只能按规则带你练习/],
  ['asdf', /^这句话我没看懂/],
  ['医院的英语单词是什么', /^‹hospital›/],
  ['How do you pronounce schedule?', /听到发音。\n‹schedule›/],
  ['go的过去式', /^\*\*went、gone\*\*\n‹go›/],
  ['用give up造个句子', /^‹give up›/],
  ['say tell speak 有什么区别', /^‹say›.*‹tell›.*‹speak›/s],
  ['"blur the line"是什么意思', /^我的词典里没有“blur the line”这个说法.*‹blur›(?!.*祈使句)/s],
  ['Could you explain what "give up" means?', /^‹give up›/],
  ['这个句子对吗：He go to school yesterday.', /He go to → \*\*He went to/],
  ['我说得对吗？', /也不一定都对/],
  ['Pardon?', /^▸ Where did you go/],
])('%s is a question and no answer: the talk goes on where it was', (question, answer) => {
  const [, answered, next] = talk('Hello', question, 'I went to a small village near the sea.')
  expect(answered).toMatch(answer)
  expect(next).not.toContain('Where did you go')
  expect(next).not.toMatch(/^我|^这/)
})

test('goes to another question or level when that is wished', () => {
  const answers = talk('Hello', '下一个问题', '太难了', '我想聊C1的话题', '菜单', '10号')
  const expected = [/Where did you go/, /^▸ (?!Where did you go)/, /（A2）/, /（C1）/, /^想聊什么/, /难忘的旅行/]
  for (const [at, answer] of answers.entries()) expect(answer).toMatch(expected[at] as RegExp)
})

test('finds the English word that is nearest to a Chinese one', () => {
  const words = ['问题', '继续', '累', '迟到'].map((chinese) => talk(`${chinese}用英语怎么说？`)[0]?.split('›')[0])
  expect(words).toEqual(['‹problem', '‹go on', '‹tired', '‹late'])
})

test('another topic, or help while nothing is asked, begins the next talk of the level, and none comes twice', () => {
  const titles = talk(...Array<string>(6).fill('Let’s talk about something else.')).map((text) => text.split('\n')[0])
  expect(new Set(titles.slice(0, 5)).size).toBe(5)
  expect(titles.every((title) => title?.includes('（B1）'))).toBe(true)
  expect(talk('Help me answer, please.')[0]).toBe(talk('换个话题')[0])
})

test('the talks themselves are without mistakes, and their words are in the dictionary', () => {
  const steps = talks.flatMap((one) => one.steps)
  const texts = [...steps.flatMap(({ say, model }) => [say, model]), ...followUps.map(({ example }) => example)]
  expect(texts.flatMap((text) => improve(text).changes)).toEqual([])
  expect(steps.flatMap(({ words }) => words).filter((word) => !findWord(word))).toEqual([])
})

test('makes links of quotes and bold words, wherever the answer is cut', async () => {
  const reply = 'One word: **fine**.\n> I am fine (really). | 我很好。\nAnd **you**? 2 * 3 > 5\n> Bye.'
  const whole =
    'One word: [fine](dict.word://?word=fine).\n[I am fine (really).](sentence://tap?text=I%20am%20fine%20%28really%29.&translation=%E6%88%91%E5%BE%88%E5%A5%BD%E3%80%82)\nAnd [you](dict.word://?word=you)? 2 * 3 > 5\n[Bye.](sentence://tap?text=Bye.)'
  for (let size = 1; size <= reply.length; size++) {
    const pieces: string[] = []
    async function* cut() {
      for (let at = 0; at < reply.length; at += size) yield reply.slice(at, at + size)
    }
    for await (const piece of withLinks(cut())) pieces.push(piece)
    expect(pieces.join(''), `pieces of ${size}`).toBe(whole)
    for (const piece of pieces) expect(piece.replace(/\[[^\]]+\]\([^)]+\)/g, '')).not.toMatch(/\]\(|\*\*/)
  }
  expect(withoutLinks(whole)).toBe(reply.replace(' | 我很好。', ''))
})
