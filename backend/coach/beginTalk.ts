import { type CEFRLevel, cefrLevels } from '#/model/profile/CEFRLevel'
import { sentenceCard, wordChip } from './links'
import type { Memory } from './Memory'
import type { Step, Talk } from './Talk'
import { talks } from './talks'

/** What the coach answers, and what it remembers from then on. */
export type Reply = readonly [answer: string, memory: Memory]

export const ask = ({ say, zh, words }: Step) =>
  `${sentenceCard(say, zh)}\n回答时可以用：${words.map(wordChip).join(' ')}`

export const begin = (talk: Talk, memory: Memory): Reply => [
  `**${talk.titleZh}**（${talk.level}）${talk.isRolePlay ? '：我扮演对方，你直接和我对话。' : ''}\n${ask(talk.steps[0] as Step)}`,
  { asked: [...new Set([...memory.asked, talk.title])], talk: talk.title, step: 0 },
]

/** The level of the talk that the learner chose, or the learner's own. */
export const levelOf = (memory: Memory, learnerLevel: CEFRLevel): CEFRLevel =>
  talks.find(({ title }) => title === memory.talk)?.level ?? learnerLevel

/** The next talk of a level. When all have been held, they begin again. */
export function beginNext(memory: Memory, learnerLevel: CEFRLevel, level = levelOf(memory, learnerLevel)): Reply {
  const ofLevel = talks
    .filter((talk) => talk.level === level)
    .sort((one, other) => Number(one.isRolePlay ?? false) - Number(other.isRolePlay ?? false)) // who plays has to be told
  const next = ofLevel.find(({ title }) => title !== memory.talk && !memory.asked.includes(title))
  return next ? begin(next, memory) : begin(ofLevel.find(({ title }) => title !== memory.talk) as Talk, { asked: [] })
}

const lines = cefrLevels.map((level) => {
  const ofLevel = talks.flatMap((talk, at) => (talk.level === level ? `${at + 1}\u00A0${talk.titleZh}` : []))
  return `**${level}** ${ofLevel.join('，')}`
})

/** The talks by their levels, each with the number that begins it. */
export const menu = `想聊什么？回复编号就可以开始：\n${lines.join('\n')}`

/** How two begin who haven't met. Who can't speak to the coach has to know before speaking. */
export function greet(level: CEFRLevel, canHear: boolean): Reply {
  const [question, memory] = beginNext({ asked: [] }, level)
  const limits = canHear
    ? '我是按规则工作的程序，有些话听不懂。'
    : '我是按规则工作的程序，有些话听不懂，也听不到语音，请打字。'
  return [`你好！我们来聊一个小话题，说错了我会帮你改。\n${limits}\n\n${question}`, memory]
}
