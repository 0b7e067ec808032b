import { isOnly } from './isOnly'

/** What learners say that is no answer, but asks something of the coach. */

export const greetings = isOnly(
  '(?:hi|hello|hey|good (?:morning|afternoon|evening)|你好|您好|嗨)(?: there| coach)?(?:\\W+how are you(?: today)?)?',
)
const leaving =
  "(?:ok(?:ay)?|sorry|thank(?:s| you)|好的?|谢谢你?|i(?:'m| am) (?:so |very )?(?:tired|sleepy|busy)|i (?:have|need) to go)"
export const farewells = isOnly(
  `(?:${leaving}(?: now)?\\W+)*(?:(?:good ?)?bye(?:[ -]bye)?|see you(?: \\w+)?|good night|再见|拜拜|晚安)`,
)
export const thanks = isOnly('thank(?:s| you)(?: (?:very|so) much| a lot)?|谢谢你?|多谢')
export const wantsHelp = isOnly(
  "(?:i )?(?:don'?t|do not) know(?: how to (?:say|answer)(?: (?:it|that|this))?| what to say)?|(?:i'm )?not sure(?: what to say)?|" +
    'help(?: me)?(?: to)?(?: answer)?(?:,? please)?|please help(?: me)?|' +
    '我?(?:不知道|不会|不懂)(?:该|应该)?(?:怎么|如何)?(?:说|回答|答|讲)?(?:了|啊|呢)?|帮(?:我|忙)(?:回答|说|答)?(?:一下)?|(?:该)?怎么回答(?:呢)?',
)
/** Laughter and the like: heard, and no answer. */
export const isSound = isOnly(
  '(?:h+a+)+h?|(?:h+e+){2,}|lol|h+m+|u+h+|哈+|呵+|嘿+|嗯+|哦+|噢+|2333*|666+|好的?|行|可以|知道了|明白了|继续吧?|再(?:说|问|来)一[遍次]|没听清楚?|' +
    '(?:sorry|pardon(?: me)?|continue|go on|say (?:it|that) again|(?:can|could) you (?:please )?(?:say|repeat) (?:it|that|the question)(?: again)?)(?:,? please)?|',
)
/** Rules find only some mistakes, so silence is no praise. */
export const asksForPraise = isOnly(
  '(?:我|刚才)?(?:说|写|答|回答)?[得的]?(?:对吗|对不对|怎么样|好吗|错了吗|有错吗)|(?:is|was) (?:that|it|this|my (?:english|answer|sentence|grammar)) (?:right|correct|good|ok(?:ay)?)|am i (?:right|correct)|(?:did|do) i make (?:any|a) mistakes?',
)
export const wantsNext = isOnly(
  '(?:换)?下一?个?(?:问题|题)|换个?(?:问题|题)|跳过|(?:skip|next)(?: (?:it|this|one|question|please))*',
)
export const wantsLevel = isOnly(
  '(?:(?:我想?|要|来|换|成|选|聊|个|试试)*|level )([abc][12])(?: ?(?:level|级别?|水平|难度))?的?(?:话题)?吧?',
)
export const wantsEasier = /太难|(?:简单|容易)(?:一?点|些)|换个?(?:更?简单|容易)/
export const wantsHarder = /太(?:简单|容易)|难(?:一?点|些)|换个?更?难/
/** What the question means, when nothing else is named. */
export const wantsMeaning = isOnly(
  "(?:sorry,? )?(?:i )?don'?t understand(?: (?:it|that|this|you|the question|your question))?|what (?:do )?you mean|what does (?:it|that|this) mean|" +
    '(?:我|这句话?|这个问题|你说的|问题|这)?(?:是)?(?:什么意思|看不懂|听不懂|没看懂|没听懂|不明白|不懂)(?:啊|呢)?|翻译(?:一下)?',
)
export const wantsMenu = /\bmenu\b(?!.*\w)|菜单|有(?:哪些|什么)话题/i
export const wantsOther =
  /\b(?:stop|(?:another|other|change the) topic|something else)\b|don't (?:want|like) to talk about|换一?个?话题|换一个|聊点?别的|不想聊/i

export const wantsToTalk =
  /\b(?:let's|can we|i want to|i'd like to) (?:(?:talk|chat) about|practi[sc]e)\b|想[聊谈练]|聊聊|谈谈/i
