/*
 * Corrects tenses, and a "be", "do" or "have" that is wrong, missing or one too many. A pattern
 * finds the subject and verb, often looks ahead for a time expression without consuming it, and
 * the callback puts the captured subject back beside the verb reshaped by inForm. Because
 * lookaheads leave the rest of the sentence alone, a replacement must supply just what the pattern
 * itself matched, spaces included. Many patterns are tied to the start of the sentence or to
 * `start`, and several refuse conjunctions in between, so that a time from another clause doesn't
 * count. The answers to questions about the past have a table of their own.
 */
import {
  adverb,
  anyone,
  base,
  doing,
  end,
  inForm,
  job,
  number,
  onlyPasts,
  onlyVerbs,
  others,
  pasts,
  pastTime,
  relative,
  start,
  third,
  time,
  whose,
} from './classes'
import { type Mistake, re } from './Mistake'

const inPast = '说过去的事，动词用过去式。'
const participle = 'have 后面用过去分词。'
const sinceThen = '从过去一直到现在，用现在完成时。'
const subject = `(?:${anyone}|(?:${whose}) (?:${relative}))`
/** What somebody does at a certain time. "I miss last summer" is right. */
const action = `forget|go|come|see|eat|drink|buy|sell|take|give|get|meet|visit|watch|play|write|sing|dance|swim|cook|clean|wash|travel|arrive|leave|start|finish|lose|find|send|receive|stay|call|ask|tell|teach|ride|drive|fly`
/** Between the verb and its time: no other verb, and nothing that the time could belong to. */
const plainObject = `(?: (?!(?:that|which|who|whom|what|when|where|why|how|because|if|than|as|of|from|about|since|until|before|after|for|like|and|but|or|to|by|i|we|he|she|they|you|${pasts}|born|made|taken|given|written|had|was|were|is|are|am|did|do|not|\\w+ed|\\w+ing)\\b)[\\w']+| to (?:the|my|a|an|his|her|our|their|[A-Z])[\\w']*)*`
/**
 * Words for what is repeated or goes on now, the fourth entry of the rule in answersInPast. It has
 * no anchors, so one such word anywhere is enough. The last alternative needs a letter or digit
 * directly before "days": "on Sundays" matches, "for 3 days" doesn't, and neither does
 * "yesterday", which lacks the s. There is no g flag, so a test keeps no position from one
 * sentence to the next.
 */
const habit =
  /\b(?:every|each|usually|always|often|never|sometimes|now|today|these days|on weekends|at weekends|\w+days)\b/i

/** Where the coach has asked about something in the past. */
// biome-ignore format: a table
export const answersInPast: readonly Mistake[] = [
  [re`^(i|we|they) (go|meet|visit|see|eat|buy|take|watch|stay|come|lose|miss|play|cook)\b`, (_, who, verb) => `${who} ${inForm(verb, 'past')}`, inPast, habit],
]

const be = (who = '') => ({ i: 'am', he: 'is', she: 'is', it: 'is' })[who.toLowerCase()] ?? 'are'

// biome-ignore format: a table
export const tenses: readonly Mistake[] = [
  [re`^((?:${pastTime}),? (?:${anyone}) )(?:have|has) (been|gone|seen|eaten|taken|met|bought|visited|watched|finished|played|lost|found|written|done|made|got|had)\b`, (_, before, verb = '') => `${before}${verb === 'been' ? (/ (?:i|he|she|it) $/i.test(` ${before}`) ? 'was' : 'were') : inForm(verb, 'past')}`, '说明了过去的时间，用一般过去时，不加 have。', /\bbeen to\b/i],
  [re`^((?:${pastTime}),? ${subject} (?:(?:${adverb}) )?)(${base}|have)\b(?! (?:been|had|gone|done|made|${onlyPasts}|\w+(?:ed|en))\b)`, (_, before, verb) => `${before}${inForm(verb, 'past')}`, inPast],
  [re`${start}(${subject}) (${action})(?=${plainObject},? (?:${pastTime})\s*[.!?]?$)`, (_, who, verb) => `${who} ${inForm(verb, 'past')}`, inPast, /\?/],
  [re`${start}(${anyone}) have(?= (?:an?|no|some|lunch|dinner|breakfast|fun)\b${plainObject} (?:${pastTime})\s*[.!]?$)`, '$1 had', inPast],
  // "Have" and a participle
  [re`${start}((?:i|we|you) (?:have |'ve )(?:(?:never|just|already|also) )?)went(?= (?:there\b|to (?!bed\b|sleep\b)))(?![^.]*\b(?:${pastTime}))`, '$1been', '“去过某地”是 have been；have gone 表示去了还没回来。'],
  [re`${start}(${anyone}) (?:have|has) (?:(?:just|already) )?(${onlyPasts})\b(?=${plainObject} (?:${pastTime})\s*[.!]?$)`, '$1 $2', '说明了过去的时间，用一般过去时，不加 have。'],
  [re`${start}((?:${anyone}) (?:have|has|had|haven't|hasn't|hadn't)(?: (?:not|never|already|just|also))? )(${onlyPasts})\b`, (_, before, verb) => `${before}${inForm(verb, 'done')}`, participle],
  [re`${start}((?:${anyone}) (?:have|has|haven't|hasn't)(?: (?:not|never|already|just|also))? )(eat|see|write|give|forget|know|buy|meet|hear|tell|lose|learn|finish|visit)(?= (?:my|the|a|an|him|her|it|them|you|this|that|your|breakfast|lunch|dinner)\b)`, (_, before, verb) => `${before}${inForm(verb, 'done')}`, participle],
  [re`^((?:have|has) (?:${anyone}) (?:(?:ever|already|just) )?)(${onlyPasts}|eat|see|write|forget|finish|meet|hear|visit|buy)(?= (?:my|your|the|a|an|him|her|it|them|this|that|breakfast|lunch|dinner)\b)`, (_, before, verb) => `${before}${inForm(verb, 'done')}`, participle],
  [re`^do (you|they|we) have ever (?=been\b|\w+(?:ed|en)\b)`, 'Have $1 ever ', '现在完成时的问句把 have 放在最前面。'],
  [re`^((?:have|has) (?:${anyone}) ever )(?:go|went) to\b`, '$1been to', '“去过某地”是 have been to。'],
  [re`^(i|we) have ever (?=been\b|\w+(?:ed|en)\b|gone\b|had\b|met\b)`, '$1 have ', '肯定句里不用 ever。'],
  [re`${start}(${anyone}) (?:have|has) ((?:${onlyPasts.replace(/\|?(?:came|became|ran)/g, '')}|seen|been|gone|eaten|taken|met|bought|visited|watched|finished|played|lost|found))(?=${plainObject} (?:${pastTime})\s*[.!]?$)`, (_, who, verb) => (verb === 'been' ? `${who} ${/^(?:i|he|she|it)$/i.test(who ?? '') ? 'was' : 'were'}` : `${who} ${inForm(verb ?? '', 'past')}`), '说明了过去的时间，用一般过去时，不加 have。', /\b(?:been to|been there)\b/i],
  // From then until now
  [re`\bsince ((?:${number}|\d+|many|several) (?:${time}))(?= *[.!?]| *$)`, 'for $1', '一段时间前面用 for；since 后面是开始的时间。'],
  [re`^(i|we|they) (live|work|study|learn|teach|know|play)\b(?=(?: (?!(?:because|but|and|that|if|when|who)\b)[\w']+)* since (?:(?:19|20)\d\d|yesterday|last (?:week|month|year)|(?:i|we|they) (?:was|were)\b))`, (_, who, verb) => `${who} have ${inForm(verb, 'done')}`, sinceThen],
  [re`^(i) (live|study|learn|know)(?=(?: (?!(?:because|but|and|that|if|when|who|can|to)\b)[\w']+){1,4} for (?:${number}|\d+|many|several) (?:months|years)\s*[.!]?$)`, (_, who, verb) => `${who} have ${inForm(verb, 'done')}`, sinceThen],
  [re`^(we|they) know (him|her|them|each other)(?= for (?:${number}|\d+|many|several) (?:months|years)\b)`, '$1 have known $2', sinceThen],
  [re`^(he|she) knows? (him|her|me|us|them)(?= for (?:${number}|\d+|many|several) (?:months|years)\b)`, '$1 has known $2', sinceThen],
  [re`^(i|we|they) (?:am|are) (living|working|studying|learning|teaching|playing|waiting)\b(?=(?: (?!(?:because|but|and|that|if|when|who)\b)[\w']+)* since (?:(?:19|20)\d\d|yesterday|last (?:week|month|year)|\d+ o'clock))`, '$1 have been $2', sinceThen],
  [re`^(i) have (?=(?:an?|this) (?:bad |terrible )?(?:headache|cold|cough|fever|stomachache|toothache|phone|car|dog|cat|job|problem)\b[^,.]* since (?:yesterday|last|(?:19|20)\d\d)\b)`, '$1 have had ', sinceThen],
  // What will be
  [re`^(if i) will be (?=an? (?:${job})\b)`, '$1 become ', 'if 条件句用一般现在时表示将来。'],
  [re`^(if|when|after|before) (i|we|they|you|he|she|it) will be (?=[^,]*, (?:${anyone}) (?:will|can|'ll)\b)`, (_, word, who) => `${word} ${who} ${be(who)} `, '条件和时间从句用一般现在时表示将来。'],
  [re`^(if (?:i|we|they)) will (?=(?:${onlyVerbs}|have)\b[^,]*, (?:${anyone}) (?:will|can|'ll)\b)`, '$1 ', 'if 条件句用一般现在时表示将来。'],
  [re`^((?:when|after|before|as soon as) (?:i|we|they|you) )will (?=(?:${onlyVerbs}|have)\b[^,]*, (?:${anyone}) (?:will|can|'ll)\b)`, '$1', '时间从句用一般现在时表示将来。'],
  [re`^if it will (rain|snow)\b`, (_, verb) => `If it ${inForm(verb, 'third')}`, 'if 条件句用一般现在时表示将来。'],
  [re`${start}((?:i|we|you|they|he|she) (?:am|are|is)|i'm|we're|you're|they're|he's|she's) go to\b`, '$1 going to', '打算做某事是 be going to。'],
  [re`${start}((?:${anyone}) will) going to (?=(?:${onlyVerbs}|be|have|do)\b)`, '$1 ', 'will 后面直接用动词原形。'],
  // Two of which one is enough
  [re`${start}(${anyone}) (?:was|were) (went|came|ate|slept|thought)\b`, '$1 $2', '过去式前面不加 was、were。'],
  [re`${start}(i|he|she|we|they)(?: am|'m)? born (?=in|on)`, (_, who) => `${who} ${/^(?:we|they)$/i.test(who ?? '') ? 'were' : 'was'} born `, '“出生”是 be born，说过去用 was、were。'],
  // "Is" and "are" are missing
  [re`^(i|he|she|it|we|they|you) (${doing})\b(?=[^,]*$)`, (_, who, verb) => `${who} ${be(who)} ${verb}`, '正在做的事用 be 加 -ing 形式。', new RegExp(`\\b(?:is|are|was|were|will|can|has|have|had|made|makes|${pastTime})\\b`, 'i')],
  [re`^(what|why|where|how|who) (you|they|we) (?=(?:doing|${doing})\b[^,]*\?$)`, '$1 are $2 ', '正在做的事用 be 加 -ing 形式。', new RegExp(pastTime, 'i')],
  [re`^(i|we|they|you)(?: am| are|'m|'re) (${action}|study|learn|work|listen|read)\b(?=[^,]* every (?:day|week|month|year|morning|evening|night|weekend|\w+day)\b)`, '$1 $2', '经常做的事用一般现在时，动词前面不加 be。'],
  [re`^((?:i am|i'm|we are|we're|they are|they're|he is|he's|she is|she's)) (${action}|study|learn|work|listen|read|wait|sleep|talk|speak)\b(?=[^,]* now\s*[.!]?$)`, (_, who, verb) => `${who} ${inForm(verb, 'doing')}`, '正在做的事用 be 加 -ing 形式。'],
  [re`${start}i(?: am|'m) (work in|work for|study at|study in|live with|want|think|know|have|agree|hope|need)\b(?! of\b)`, 'I $1', '实义动词前面不加 be。'],
  [re`${start}i(?: am|'m) live in (?=[A-Z]|a |the )`, 'I live in ', '实义动词前面不加 be。', /\b(?:tonight|studio|show)\b/i],
  [re`${start}(you|we|they)(?: are|'re) (agree|want|think|know|have|hope|need)\b`, '$1 $2', '实义动词前面不加 be。'],
  [re`${start}(he|she)(?: is|'s) (agree|want|think|know|have|hope|need)\b`, (_, who, verb) => `${who} ${inForm(verb, 'third')}`, '实义动词前面不加 be。'],
  [re`${start}(i|we|you|they)(?: am| are|'m|'re) not (understand|know|want|agree|think|have|remember|believe)\b`, "$1 don't $2", "实义动词的否定用 don't，不用 be not。"],
  [re`${start}(${third}|(?:${whose}) (?:${relative}))(?: is|'s) not (understand|know|want|agree|think|have|remember|believe)\b`, "$1 doesn't $2", "实义动词的否定用 doesn't，不用 be not。"],
  [re`^(?:am|are) (you|we|they) (?=(?:want|know|agree|understand|have|need|think|remember|believe)\b)`, 'Do $1 ', '实义动词的问句用 do。'],
  [re`^is (he|she|it) (?=(?:want|know|agree|understand|have|need|think|remember|believe)\b)`, 'Does $1 ', '实义动词的问句用 does。'],
  [re`^(?:do|does) (he|she|it|you|they|we) (is|are) (?!\w+ing\b)`, (_, who, verb = '') => `${verb.charAt(0).toUpperCase()}${verb.slice(1)} ${who} `, 'be 动词的问句把 be 放在最前面，不加 do。'],
  [re`^(where|what|how) (?:is|are) (he|she|it|you|they|we) (?=(?:live|want|need|know)\b)`, (_, ask, who) => `${ask} ${/^(?:he|she|it)$/i.test(who ?? '') ? 'does' : 'do'} ${who} `, '实义动词的问句用 do、does。'],
  [re`^where (?:are|is) (you|they|we|he|she) come from\b`, (_, who) => `Where ${/^(?:he|she)$/i.test(who ?? '') ? 'does' : 'do'} ${who} come from`, '实义动词的问句用 do、does。'],
  [re`${start}(he|she|(?:${whose}) (?:${relative}))(?: is|'s) (study|work|teach) (?=(?:in|at|for) (?:an?|the|my|this|[A-Z]\w+)\b)`, (_, who, verb) => `${who} ${inForm(verb ?? '', 'third')} `, '实义动词前面不加 be。'],
  [re`^(i(?:'ll| will) (?:call|text|phone|tell|help|visit|write to|email) (?:you|him|her|them) (?:when|as soon as)) (i|you|we|they) will (?=(?:${base}|be|do|have)\b)`, '$1 $2 ', '时间从句用一般现在时表示将来。', /\btell .* when\b/i],
  [re`${start}(i|we|he|she|they) (?:have|has) been in ([\w' ]{2,20}?) (?=(?:${pastTime})${end})`, (_, who, place) => `${who} ${/^(?:we|they)$/i.test(who ?? '') ? 'were' : 'was'} in ${place} `, '有明确的过去时间时，用一般过去时。'],
  [re`${start}(they|we)(?: are|'re) live in (?=an? (?:\w+ )?(?:house|flat|apartment|village|town|city)\b)`, '$1 live in ', '实义动词前面不加 be。'],
  [re`^if (i|he|she|we|they) would have (?=(?:(?:more|enough|a lot of|lots of) )?(?:money|time)\b)`, 'If $1 had ', 'if 从句里不用 would：说不是真的事，用过去式。'],
  [re`${start}i(?: am|'m) come from\b`, 'I come from', '实义动词前面不加 be。'],
  [re`\b(?:is|was) died\b`, 'died', 'die 是动词，前面不加 be；形容词是 dead。'],
  [re`\b(have|has) been (?:knowing|known)(?= (?:him|her|them|you|each other)\b)`, '$1 known', 'know 不用进行时。'],
  [re`^(what|where|why|how) do (you|they|we) (doing|${doing})\b`, '$1 are $2 $3', '正在做的事用 be 加 -ing 形式。'],
  [re`^if i am you(, i) will\b`, 'If I were you$1 would', '“如果我是你”是 If I were you, I would …。'],
  [re`\bit located in\b`, 'it is located in', '“位于”是 be located in。'],
  [re`\b(is|are) (taste|smell|sound|look)(?= (?:so |very |really )?(?:good|nice|great|bad|delicious|terrible|beautiful|interesting|like)\b)`, (_, be, verb) => inForm(verb ?? '', /is/i.test(be ?? '') ? 'third' : 'base'), '实义动词前面不加 be。'],
  [re`\b((?:${anyone}) (?:have|has|'ve) (?:never|already|just)) (eat|see|write|give|forget|know|buy|meet|hear|tell|lose|visit|try|take|do|speak)\b`, (_, before, verb) => `${before} ${inForm(verb ?? '', 'done')}`, participle],
  [re`^do you (?=(?:happy|tired|busy|hungry|thirsty|ready|free|sick|ill|angry|sad|a student|a teacher|from)\b)`, 'Are you ', '形容词和名词前面用 be。'],
  [re`${start}(${others}) not (?=(?:like|know|want|understand|have|think|agree|need)\b)`, "$1 don't ", "否定句要加 don't。"],
  [re`${start}(he|she|it) not (?=(?:like|know|want|understand|have|think|agree|need)\b)`, "$1 doesn't ", "否定句要加 doesn't。"],
  [re`${start}i no (?=(?:like|know|want|understand|have|think)\b)`, "I don't ", "否定句要加 don't。"],
  [re`\bbefore ((?:${number}|\d+) (?:${time}))${end}`, '$1 ago', '“…之前”从现在算起用 ago。', /^(?!.*\b(?:came|went|bought|met|moved|graduated|arrived|started)\b)/i],
]
