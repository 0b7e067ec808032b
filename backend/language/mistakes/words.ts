/*
 * Builds one table at load time, in which a row pairs a pattern for a phrase that learners get
 * wrong with its correction and a Chinese explanation. A correction is either a string that puts
 * captured groups back, or a function where the new word depends on the captured one. What stands
 * in a lookahead or lookbehind must be there for a match but stays out of it, so the correction
 * leaves it alone. Groups count from the left, so a capturing group inside a word list or an
 * imported fragment could shift what $1 and $2 mean.
 */
import { after, anyone, end, months, number, start, weekdays, whose } from './classes'
import { type Mistake, re } from './Mistake'

/**
 * Three rows share this, and they correct in both directions. A person who is "interesting in" or
 * "exciting about" something gets the -ed form, and a film, book or lesson that is "bored" gets
 * the -ing form. The text therefore has to explain both halves of the rule.
 */
const feeling = '人的感受用 -ed，事物的特点用 -ing。'
/**
 * For "is more taller than", which becomes "is taller than". The row wants a word such as "is" or
 * "much" before "more", and "than", punctuation or the end after the comparative. That leaves
 * "there are more older people" alone, where "more" counts the people.
 */
const alreadyCompared = '已经是比较级，不再加 more。'
const veryNoVerb = 'very 不能修饰动词；用 really，或者在句末加 very much。'
/**
 * Shared by the row for "there" and "here" and the row for "home": "went to home" becomes "went
 * home". The rows for "abroad" and for "go to shopping" carry their own texts, because this one
 * names just three words.
 */
const noTo = 'home、there、here 前面不加 to。'
/**
 * Four rows share this, and each swaps its last two groups with "$1 $3 $2": "know where is the
 * station" becomes "know where the station is". The three rows with a form of be are tied to the
 * end by the imported fragment, because their subject may be a noun with more words behind it, and
 * the verb would otherwise land in the middle of it. The row with should, can and could takes
 * pronouns only, so a word boundary is enough there.
 */
const wordOrder = '宾语从句用陈述语序，动词放在后面。'
/**
 * From how a person feels to what the thing is like. The row about films and books looks up its
 * second group here in lower case: "the film was so bored" becomes "the film was so boring". Its
 * pattern spells out the same five words by hand, so a word that is added there needs an entry
 * here too, or the correction would contain "undefined".
 */
const causes: Readonly<Record<string, string>> = {
  bored: 'boring',
  interested: 'interesting',
  excited: 'exciting',
  surprised: 'surprising',
  disappointed: 'disappointing',
}
const feelings = Object.fromEntries(Object.entries(causes).map(([person, thing]) => [thing, person]))
/**
 * The source for three things: the keys become the pattern of plain adjectives, the values go into
 * the pattern of comparatives, and the superlatives are derived from the values. A new entry thus
 * widens four rows at once: "more tall than", "the most tall boy", "more taller" and "very
 * taller". Keys must be in lower case, because lookups are. A value must end in "r" for its
 * superlative to come out, unless the function below names the word itself.
 */
const comparatives: Readonly<Record<string, string>> = {
  tall: 'taller',
  old: 'older',
  young: 'younger',
  big: 'bigger',
  small: 'smaller',
  cheap: 'cheaper',
  fast: 'faster',
  high: 'higher',
  strong: 'stronger',
  long: 'longer',
  short: 'shorter',
  easy: 'easier',
  heavy: 'heavier',
  hard: 'harder',
  good: 'better',
  bad: 'worse',
}
/**
 * Takes the comparative and turns its last "r" into "st": "big" gives "bigger" and then "biggest",
 * "easy" gives "easier" and then "easiest". Good and bad are asked first, because the same step
 * would make "bettest" of "better" and would leave "worse" as it is. An adjective without an entry
 * gives undefined. The row that calls this can't run into that, since its pattern is made of the
 * same keys.
 */
const superlative = (adjective = '') =>
  ({ good: 'best', bad: 'worst' })[adjective.toLowerCase()] ??
  comparatives[adjective.toLowerCase()]?.replace(/r$/, 'st')
/**
 * Comparatives as alternatives for a pattern, to find one after "more" or "very": "very better"
 * becomes "much better". The five at the end have no plain form in the map, so "more happier" is
 * corrected while "more happy than" is not. The list is bare, so a row must put it in a group, or
 * the alternatives would split the whole pattern.
 */
const better = [...new Set(Object.values(comparatives)), 'happier', 'nicer', 'warmer', 'colder', 'hotter'].join('|')
/**
 * Plain adjectives as alternatives, for the rows that make one word of two: "more tall than me"
 * becomes "taller than me", and "the most good student" becomes "the best student". Because these
 * are the keys of the map, whatever the pattern captures has an entry once it is in lower case.
 * Both rows want a space after the adjective, so "old" can't match the beginning of "older".
 */
const small = Object.keys(comparatives).join('|')
const quality = `tall|happy|sad|tired|busy|beautiful|hungry|angry|good|nice|expensive|big|small|hot|cold|difficult|easy|kind|friendly|handsome|interesting|important|clever|young|old|delicious|lazy|nervous|excited|sick`
const firstWord = (text = '') => text.charAt(0).toUpperCase() + text.slice(1)

/** Words that don't go together, and their order. */
// biome-ignore format: a table
export const words: readonly Mistake[] = [
  // Too many
  [re`^((?:(?:al|even )?though)\b[^.,;!?]+,) but (?=(?:${anyone}|there|${whose}|the)\b)`, '$1 ', 'although 和 but 只用一个。'],
  [re`^(because\b[^.,;!?]+,) so (?=(?:${anyone}|there|${whose}|the)\b)`, '$1 ', 'because 和 so 只用一个。'],
  [re`${start}(i|you|we|they) (?:am |are |'m |'re )?very (like|love|miss|enjoy|hate|want|hope|admire|respect|appreciate|liked|loved|missed|enjoyed|wanted|hated)\b`, '$1 really $2', veryNoVerb],
  [re`${start}(he|she|it) (?:is |'s )?very (likes|loves|misses|enjoys|hates|wants|hopes|admires|liked|loved|missed|enjoyed|wanted|hated)\b`, '$1 really $2', veryNoVerb],
  [re`${start}((?:i|you|we|they) (?:like|love|liked|loved)|(?:he|she|it) (?:likes|loves|liked|loved)) very much (?=(?!to\b)\w)`, (_, words = '') => words.replace(' ', ' really ') + ' ', 'very much 不能放在动词和宾语中间；用 really，或者把它放在句末。'],
  [re`${start}i(?: am|'m) agree\b`, 'I agree', 'agree 是动词，前面不加 be。'],
  [re`\b(discuss(?:ed|es|ing)?) about (?=(?:the|this|that|it|our|my|his|her|their|your|how|what|why)\b)`, '$1 ', 'discuss 后面直接接宾语，不加 about。'],
  [re`(?<=\b(?:is|are|was|were|be|look|looks|get|getting|feel|feels|much|it|do|sing|run|speak) )more (${better})\b(?= than\b|\s*[.,!?;]|$)`, '$1', alreadyCompared],
  [re`\b(the )?most (tallest|biggest|oldest|youngest|smallest|cheapest|fastest|happiest|easiest|strongest|longest|highest|best|worst)\b(?!-)`, '$1$2', '已经是最高级，不再加 most。'],
  [re`\bmore (${small}) than (?=(?:me|you|him|her|us|them|mine|yours|i|before|yesterday|my|that|the)\b)`, (_, adjective) => `${comparatives[adjective?.toLowerCase() ?? '']} than `, '单音节形容词的比较级加 -er。'],
  [re`\bthe most (${small}) (?=(?:girl|boy|student|man|woman|person|building|city|mountain|river|country|way|animal|thing|one|in (?:my|our|the|china))\b)`, (_, adjective) => `the ${superlative(adjective)} `, '单音节形容词的最高级加 -est。'],
  [re`\bvery (${better})\b(?= than\b|\s*[.,!?;]|$)`, 'much $1', '比较级前面用 much，不用 very。'],
  [re`\btoo much (?=(?:expensive|big|small|hot|cold|difficult|easy|tired|busy|heavy|far|loud|late|old|young)\b)`, 'too ', '形容词前面用 too，不用 too much。'],
  [re`\bhow long time\b`, 'how long', 'how long 已经表示“多长时间”。'],
  [re`\bhave no any\b`, 'have no', 'have no 后面不加 any。'],
  [re`\b(?:a )?lot of thanks\b${end}`, 'thanks a lot', '“多谢”是 thanks a lot。'],
  // One is missing
  [re`(?:${start}|(?<=, ))(${anyone}) (very|so|too|always|really|often) (?=(?:${quality}|late)\b(?=\s*[.,!?;]|$| (?:and|but|today|now|because|when|to|with|about|for)\b))`, (_, who, much) => `${who} ${{ i: 'am', he: 'is', she: 'is', it: 'is' }[who?.toLowerCase() ?? ''] ?? 'are'} ${much} `, '形容词作谓语时，前面要加 be。', /\b(?:yesterday|last)\b/i],
  [re`\b(listen(?:s|ed|ing)?) (?=(?:the )?(?:music|songs|radio)${after}|(?:me|him|them)${after})`, '$1 to ', 'listen 后面先加 to 再接宾语。'],
  [re`\b(wait(?:s|ed|ing)?) (?=(?:me|him|them|us|you)${after}|the (?:bus|train|taxi)${after})`, '$1 for ', '“等某人”是 wait for。', /\bwait\w* \w+ (?:out|on)\b/i],
  [re`${start}((?:${anyone}) (?:will|'ll)) back (?=(?:home|soon|later|tomorrow|tonight|at \w+|in (?:\w+ )?(?:minutes?|hours?|days?|weeks?))\b)`, '$1 be back ', 'back 不是“回来”的动词；说 be back、come back 或 go back。'],
  [re`${start}((?:${anyone}) (?:will|'ll)) back to (?=[a-z])`, '$1 go back to ', 'back 不是“回去”的动词；说 go back 或 come back。'],
  [re`^how to say (.+?) ?\?$`, 'How do you say $1?', '问句要说 How do you say …？'],
  [re`^(what|where|why|how|when) (you|we|they) (?=(?:go|buy|eat|see|do|meet|come|study|live|work|play)\b[^,]* (?:yesterday|last \w+)\?$)`, '$1 did $2 ', '问过去的事要加助动词 did。'],
  [re`^((?:what|where|why|when|how|what time|how old|how long|which \w+)) (you|we|they|he|she|it) (am|is|are|was|were|can|will|should)(?=(?: (?!(?:is|are|was|were|will|would|can|could|should|has|had|have|does|did|do|makes?|matters?)\b)[\w']+)*\?$)`, '$1 $3 $2', '问句里 be 动词和情态动词放在主语前面。'],
  [re`^what means (this|that|it|(?:this|that|the) (?:word|sentence))\?$`, 'What does $1 mean?', '“…是什么意思”是 What does … mean?'],
  [re`^how (?:do you|to) call (.+) in (english|chinese)\?$`, (_, thing, language) => `What do you call ${thing} in ${firstWord(language)}?`, '“…怎么称呼”是 What do you call …?'],
  [re`^(what|where|why|how|when) (you|we|they) (?=(?:want|live|like|think|work|do|need|mean|feel|get|come from|go|study)\b(?: (?!(?:yesterday|last|ago|is|are|was|were|will|would|can|could|should|has|had|does|did|makes?|don't|isn't)\b)[\w']+)*\?$)`, (_, ask, who) => `${ask} do ${who} `, '特殊疑问句要加助动词 do。'],
  // Others are right
  [re`${start}(i|he|she|we|they|you) said (me|him|us|them) (?=(?:that|the truth|a lie|about|a story|to)\b)`, '$1 told $2 ', '“告诉某人”用 tell，不用 say。'],
  [re`\b((?:please|could you|can you|would you|don't forget to)(?: please)?) (open|close) the (lights?|tv|television|fan|air conditioner)\b`, (_, please, verb, thing) => `${please} turn ${/open/i.test(verb ?? '') ? 'on' : 'off'} the ${thing}`, '电器和灯用 turn on、turn off。'],
  [re`\b(eat|ate) (?:the |some |my )?medicine${after}`, (all, verb) => `${verb === 'ate' ? 'took' : 'take'}${all.slice(verb?.length)}`, '“吃药”是 take medicine。', /\b(?:dog|cat|cow|horse|pig)s?\b/i],
  [re`\b(play|plays|played|playing) computer${after}`, '$1 computer games', '“玩电脑”是 play computer games。'],
  [re`\b(do|make|makes|made|making) (my|his|her|our|their|the) homework${end}`, (all, verb, own) => (verb === 'do' ? all : `${{ make: 'do', makes: 'does', made: 'did', making: 'doing' }[verb ?? '']} ${own} homework`), '“做作业”是 do homework。'],
  [re`^there (?:have|has) (?=(?:an?|one) )`, 'There is ', '“某处有某物”用 there is，不用 have。'],
  [re`^there (?:have|has) (?=(?:many|some|${number}|several|a lot of|lots of) [\w ]*?(?:people|\w+s)\b)`, 'There are ', '“某处有某物”用 there are，不用 have。'],
  [re`^in ((?:my|our) (?:city|town|village|school|house|home|room|class|country|office|hometown|family)) (?:has|have) (an?|many|some|two|three|four|five) ([^.,;!?]+)`, (_, place, many, things) => `There ${/^a/i.test(many ?? '') ? 'is' : 'are'} ${many} ${things} in ${place}`, '“某处有某物”用 there is、there are。', /\b(?:look|rest|seat|drink|that|who|which)\b/i],
  [re`${start}(i|you|we|they) have (\d+|[a-z]+(?:[ -][a-z]+)?) years old${end}`, (_, who, age) => `${who} ${/^i$/i.test(who ?? '') ? 'am' : 'are'} ${age} years old`, '年龄用 be，不用 have。'],
  [re`${start}(he|she|it|(?:${whose}) \w+) has (\d+|[a-z]+(?:[ -][a-z]+)?) years old${end}`, '$1 is $2 years old', '年龄用 be，不用 have。'],
  [re`^((?:the|its|their) prices? (?:is|are|was|were)(?: so| very| too| really)?) (expensive|cheap)${end}`, (_, price, size) => `${price} ${/cheap/i.test(size ?? '') ? 'low' : 'high'}`, '价格用 high、low；东西才用 expensive、cheap。'],
  [re`${start}(i am|i'm|i was|we are|we were|they are|they were)( so| very| really)? interesting in (?!(?:that|many|some|his|her|my|their|our|its)\b)`, '$1$2 interested in ', feeling],
  [re`${start}(i am|i'm|i was|we are|we were)( so| very| really) (exciting|surprising|disappointing)(?= (?:about|at|when|that|to (?:see|hear|meet|go|get))\b)`, (_, who, very, thing) => `${who}${very} ${feelings[thing?.toLowerCase() ?? '']}`, feeling],
  [re`\b((?:film|movie|book|story|novel|lesson|trip|news|game|match) (?:is|was)(?: so| very| really| quite)?) (bored|interested|excited|disappointed|surprised)${end}`, (_, thing, person) => `${thing} ${causes[person?.toLowerCase() ?? '']}`, feeling],
  [re`\b(${anyone}) (can|could|will) success(?=\s*[.!?]?$| (?:one day|soon|in|if)\b)`, '$1 $2 succeed', 'success 是名词；动词是 succeed。'],
  [re`\b(very|so) success${end}`, '$1 successful', 'success 是名词；形容词是 successful。'],
  [re`\b(looks?|looked|seems?|sounds?) like (happy|sad|tired|good|nice|beautiful|delicious|angry|nervous|interesting|friendly)${end}`, '$1 $2', 'look like 后面接名词；形容词前面不加 like。'],
  [re`\b(don't|doesn't|didn't) (have|know|want|like|say|do|need|eat|see) nothing${end}`, '$1 $2 anything', '一句话里只用一个否定词。'],
  [re`\b(explain|explained) (me|us) ((?:this|that|the|your)(?: \w+)?|it)(?=,? please|\s*[.!?]?$)`, '$1 $3 to $2', 'explain 后面接人要加 to。'],
  [re`\b(explain|explained) (me|us) (?=(?:how|why|what)\b)`, '$1 to $2 ', 'explain 后面接人要加 to。'],
  [re`${start}((?:i|he|she|they|we) )told to (me|him|her|us|them) (?=(?:a|the|that|about|his|her|some)\b)`, '$1told $2 ', 'tell 后面直接接人，不加 to。'],
  [re`\b(enter(?:s|ed)?) into (?=(?:the|my|his|her|our) (?:room|classroom|house|shop|kitchen|office|building)\b)`, '$1 ', 'enter 后面直接接地点，不加 into。'],
  [re`\b(stay(?:s|ed|ing)?) in home\b`, '$1 at home', '“待在家里”是 stay at home。'],
  [re`\b(get up|got up|wake up|woke up|go to bed|went to bed|meet|met|start|starts|begin|begins|leave|left|arrive|arrived) (?:on|in) (?=(?:\d+|${number}|eleven|twelve) o'clock\b)`, '$1 at ', '几点钟前面用 at。'],
  [re`${start}(i am|i'm) (\d+|[a-z]+(?:[ -][a-z]+)?) years${end}`, '$1 $2 years old', '说年龄时，years 后面要加 old。'],
  [re`^((?:i|he|she|${whose.split('|').map((one) => `${one} (?:sister|brother|friend|cousin|son|daughter)`).join('|')}) (?:got )?)married with (?=an? (?:nurse|doctor|teacher|foreigner|engineer|lawyer|farmer|policeman)${end})`, (_, who) => (/got/i.test(who ?? '') ? `${who}married to ` : `${who}married `), 'marry 后面直接接人；“和某人结婚”也可以说 be married to。'],
  [re`\b((?:sings?|speaks?|plays?|cooks?|dances?|swims?|drives?|writes?|sang|spoke|played)(?: (?:english|chinese|basketball|football|tennis|it|the piano|the guitar))?(?: very| so| really)?) good(?=\s*[.!?]?$)`, '$1 well', '修饰动词用 well，不用 good。', /\b(?:sounds?|looks?|was|were|is|are)\b/i],
  [re`\b((?:feels?|felt)(?: very| so| really)?) (happily|sadly|angrily|nervously)(?=\s*[.,!?]|$| (?:today|now|when|because)\b)`, (_, feel, adverb) => `${feel} ${{ happily: 'happy', sadly: 'sad', angrily: 'angry', nervously: 'nervous' }[adverb?.toLowerCase() ?? '']}`, 'feel 后面用形容词。'],
  [re`^me and ((?:my )\w+) (?=(?:went|go|are|were|have|had|like|want|saw|live|played|play|bought|ate)\b)`, (_, other) => `${firstWord(other)} and I `, '作主语用 I，并且把别人放在前面。'],
  // Prepositions
  [re`\b(go|goes|went|going|come|came|get|got|been) to (there|here)${after}`, '$1 $2', noTo],
  [re`\b(go|goes|went|going|come|came|get|got) to home${after}`, '$1 home', noTo],
  [re`\b(go|goes|went|going) to abroad\b`, '$1 abroad', 'abroad 前面不加 to。'],
  [re`\b(go|goes|went|going) to (shopping|swimming|fishing|skiing|camping|hiking|dancing|skating|running)${after}`, '$1 $2', 'go shopping 中间不加 to。'],
  [re`${start}((?:i|we|he|she|they) (?:just )?)(arrived?) to (?=the (?:station|airport|hotel|school|office|bus stop|restaurant|hospital|party)\b)`, '$1$2 at ', '到达小地点用 arrive at。'],
  [re`${start}((?:i|we|he|she|they) (?:just )?)(arrived?) to (?=(?:China|Beijing|Shanghai|Guangzhou|Shenzhen|Chengdu|Wuhan|Hangzhou|Nanjing|Xi'an|Chongqing|Tianjin|Suzhou|Hong Kong|London|Paris|New York|America|England|Japan|the city|my hometown)\b)`, '$1$2 in ', '到达城市或国家用 arrive in。'],
  [re`\b(depends?|depended) (?:of|from)\b`, '$1 on', 'depend 后面用 on。'],
  [re`${start}((?:i am|i'm|he is|he's|she is|she's|they are|we are)(?: very| really| so| not)?) good in (?=(?:playing|singing|dancing|swimming|cooking|drawing|speaking)\b)`, '$1 good at ', '“擅长”是 be good at。'],
  [re`\b((?:is|was|am|are|be|get|got|getting) married) with (?=(?:him|me|you|a (?:nurse|doctor|teacher|man|woman|girl|foreigner|engineer|lawyer|farmer|policeman))${end})`, '$1 to ', '“和某人结婚”是 be married to。'],
  [re`\bprefer (tea|coffee|milk|juice|water|rice|noodles|bread|fish|meat|chicken|beef|fruit|summer|winter|spring|autumn|cats|dogs|basketball|football|tennis|swimming|running|reading|books|films|movies|music|english|chinese|maths|math) than (?=\w+${end})`, 'prefer $1 to ', '“比起…更喜欢”是 prefer … to …。'],
  [re`\bborn (?:at|on) (?=(?:19|20)\d\d\b)`, 'born in ', '年份前面用 in。'],
  [re`\bborn (?:at|on) (?=(?:${months})\b(?! (?:\d|the)))`, 'born in ', '月份前面用 in。'],
  [re`(?<=\b(?:see you|meet you|there|here|school|home|party|meeting|exam|test|class|china|beijing|shanghai|hospital|park) )(?:on|in|at) ((?:next|last|this|every) (?:${weekdays}|week|month|year))${end}`, '$1', 'next、last、this、every 前面不加介词。'],
  [re`(?<=\b(?:see you|meet you|there|here|school|home|party|meeting|exam|test|class|china|beijing|shanghai|hospital|park) )(?:in|at) (${weekdays})${end}`, (_, day) => `on ${firstWord(day)}`, '星期几前面用 on。'],
  [re`\bat the (morning|afternoon|evening)${end}`, 'in the $1', '“在早上、下午、晚上”用 in。'],
  [re`\btoday (morning|afternoon|evening)\b`, 'this $1', '“今天早上”是 this morning。'],
  [re`\byesterday night\b`, 'last night', '“昨天晚上”是 last night。'],
  [re`\b(?:in|on) internet${end}`, 'on the internet', '“在网上”是 on the internet。'],
  [re`\bsorry for late${end}`, "sorry I'm late", '“迟到”是 be late；for 后面不接形容词。'],
  // Questions within a sentence
  [re`\b(ask(?:s|ed)? (?:me|him|her|us|them)) that (?=(?:where|what|why|how)\b)`, '$1 ', '疑问词前面不加 that。'],
  [re`\b((?:know|knows|tell (?:me|us)|wonder|remember|ask (?:him|her|them)) where) (is|are|was|were) ((?:the|my|your|his|her|our|their) \w+(?: \w+)?|he|she|it|they|you)${end}`, '$1 $3 $2', wordOrder],
  [re`\b((?:know|knows|tell (?:me|us)|wonder|remember) what) (is|was) ((?:his|her|your|their|its) (?:name|address|job|phone number|telephone number|number)|it|this|that)${end}`, '$1 $3 $2', wordOrder],
  [re`\b((?:know|knows|tell (?:me|us)|wonder) how old) (is|are|was|were) (he|she|it|they|you|(?:his|her|your) \w+)${end}`, '$1 $3 $2', wordOrder],
  [re`\b((?:don't|doesn't|didn't) know (?:what|where|how|when)|idea what) (should|can|could) (i|we|he|she|they)\b`, '$1 $3 $2', wordOrder],
  [re`^what(?:'s| is) your meaning\?$`, 'What do you mean?', '“你是什么意思”是 What do you mean?'],
  [re`^how do you think (?:about|of) (it|this|that|(?:this|the|that) (?:film|movie|book|song|food|idea|city))\?$`, 'What do you think of $1?', '问看法用 What do you think of …？'],
]
