import { isOnly } from './isOnly'
import { sentenceCard } from './links'

const despair =
  /(?<!\b(?:don't|not|never) )\b(?:want|wanna|going|wish) (?:to )?(?:die(?! (?:for|of)\b)|be dead|kill myself|end my life)\b|\bkill(?:ing)? myself\b|不想活|想(?:自杀|轻生)|想死(?![你他她它我])/i

/** No rule can help here, but people can. */
export const findHelp = (text: string): string | undefined =>
  despair.test(text.replaceAll('’', "'"))
    ? '看到你这样说，我很担心。我只是一个程序，帮不了你，但有人可以：在中国大陆可以拨打心理援助热线 12356，情况紧急请拨打 120 或 110。也请现在就告诉一个你信任的人。'
    : undefined

const anger =
  /\bfuck (?:you|off)\b|\bshut up\b|\byou(?:'re| are)? (?:(?:so|very|really|such|an?|fucking) )*(?:stupid|dumb|idiot|useless|rubbish|trash|suck)\b|\b(?:stupid|dumb|useless) (?:coach|robot|bot|app|program)\b|傻[逼叉瓜]|妈的|操你|你(?:真|太|好|是个?)*(?:笨|蠢|傻|垃圾|废物|没用)/i

const curse = isOnly('fuck|滚|垃圾|废物|笨蛋')

/** What learners ask the coach about itself. */
const answers: readonly [question: RegExp, answer: string][] = [
  [/\bwho are you\b|\byour name\b|你是谁|你叫什么/i, sentenceCard('I’m your English coach.', '我是你的英语教练。')],
  [
    /\byou (?:an? )?(?:real|human|person|robot|bot|ai|machine|program|computer)\b|你是(?:不是)?(?:真人|人|机器|AI)/i,
    sentenceCard('I’m a computer program, not a person.', '我是电脑程序，不是真人。'),
  ],
  [
    /\b(?:speak|understand|know) chinese\b|你[会懂能]?说?中文/i,
    '我用中文解释，用英语提问。不会说的词，可以用中文问我。',
  ],
  [
    /\bwhat can you do\b|\bhow can you help\b|你(?:能|会|可以)(?:做|干)?什么/i,
    '我能带你做情景对话，指出我有把握的错误，也能解释单词和句子。',
  ],
  [
    /^(?:and|(?:what|how) about) you\W*$|\b(?:are|do|did|have|were) you\b(?! (?:know|think|mean|understand))[^.!?]*\?|\byour\b[^.!?]*\?/i,
    sentenceCard('I’m a computer program, so I have no life of my own.', '我是电脑程序，没有自己的生活。'),
  ],
]

/** For a learner who has had enough for the moment. */
export function findPause(text: string): string | undefined {
  if (anger.test(text) || curse.test(text)) return '抱歉，没帮上你。我只会按规则陪你练习。想聊别的，就说“换个话题”。'
  return /不想[学练]|好累|累了/.test(text) ? '累了就休息一下，下次接着聊。' : undefined
}

/** Answers what the coach is asked about itself. */
export const answerAside = (text: string): string | undefined => answers.find(([question]) => question.test(text))?.[1]

const returned = /[\s,.!]*\b(?:and|(?:what|how) about) you\s*[?.!]*$/i

/** An answer may end in "And you?", which is polite and no question. */
export const withoutReturn = (text: string): string => text.replace(returned, '') || text
