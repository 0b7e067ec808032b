/*
 * Corrects verbs that don't agree with their subject, with two tables of patterns and a Chinese
 * explanation in each row. The first adds an -s or turns "have" into "has"; the second mainly sets
 * "be", "have" and "do" right and takes an -s away. The word lists from the classes are bare
 * alternatives, so they need brackets here. As they capture nothing, $1 and the functions'
 * arguments count only the groups written in the row. Rows with start look back at the opening
 * words without replacing them; those with ^ fit only where the text begins.
 */
import {
  adverb,
  after,
  base,
  inForm,
  manyThings,
  onlyVerbs,
  others,
  relative,
  relatives,
  start,
  thing,
  third,
  thirds,
  whose,
} from './classes'
import { type Mistake, re } from './Mistake'

/**
 * "They often goes" becomes "They often go": the adverb is caught together with its space and put
 * back unchanged. In "They goes" that group is undefined, and its default of '' keeps the word
 * "undefined" out of the sentence.
 */
const dropsS = '只有主语是 he、she、it 时，动词加 -s。'
/**
 * "He often go" becomes "He often goes". After a pronoun, any verb in base will do; those whose
 * past looks the same aren't in it, since "he read" can be right. After "my brother" a noun could
 * follow, so fewer verbs count there, and "work" only before words like "in" or "hard".
 */
const takesS = '主语是 he、she、it 或一个人时，动词加 -s。'
/**
 * Some of these are nouns, too. So "my sister love music" gets its -s, but "my sister love songs"
 * stays, because the row refuses "song", "story", "letter" and "affair" after the verb. A verb
 * added here counts in both tables: questions like "Do my brother like it" also look for it, and
 * there it keeps its base form behind "Does".
 */
const state = 'like|love|want|need|know|think|live|believe|understand|enjoy|hate|prefer'
/** "I suggest that she stay, and he go": these keep the base form. */
const isWish = /\b(?:suggest|demand|insist|recommend|request|propose|lest)/i
/**
 * The words in front may repeat in any order, so "a lot of young people has" is caught with its
 * whole subject and ends in "have". "The number of people is" stays, as "number" isn't among them
 * and "people" doesn't begin the sentence. Where a row looks up the new verb in a small table,
 * each verb of its pattern needs a key there, in small letters because capitals match as well.
 */
const people = '(?:(?:the|many|most|some|young|old|chinese|local|other|more and more|a lot of|lots of) )*people'

/** Only where nothing speaks of the past: then "he go" may stand for "he went". */
// biome-ignore format: a table
export const thirdPerson: readonly Mistake[] = [
  [re`${start}(he|she|it) (?:is |'s )?very (like|love|miss|enjoy|hate|want|hope|admire)\b`, (_, who, verb) => `${who} really ${inForm(verb ?? '', 'third')}`, 'very 不能修饰动词，用 really；主语是 he、she、it 时，动词加 -s。'],
  [re`${start}(he|she|it) ((?:${adverb}) )?(${base})\b(?! not\b)`, (_, who, often = '', verb) => `${who} ${often}${inForm(verb, 'third')}`, takesS, isWish],
  [re`${start}((?:${whose}) (?:${relative}) (?:(?:${adverb}) )?)(${onlyVerbs}|${state})\b(?! (?:affair|story|song|letter)s?\b)`, (_, who, verb) => `${who}${inForm(verb, 'third')}`, takesS, isWish],
  [re`${start}((?:${whose}) (?:${relative}) (?:(?:${adverb}) )?)work(?= (?:in|at|for|as|hard|very|every|from)\b)`, '$1works', takesS, isWish],
  [re`${start}((?:${third}|(?:${whose}) (?:${relative})) (?:(?:${adverb}) )?)have(?! not\b)\b`, '$1has', 'he、she、it 后面用 has。', isWish],
  [re`${start}(everyone|everybody|nobody|no one|someone) (${state})\b`, (_, who, verb) => `${who} ${inForm(verb, 'third')}`, 'everyone、nobody 等是单数，动词加 -s。', isWish],
  [re`^(one of (?:${whose}) (?:${relatives})) (${state}|work(?= (?:in|at|for|as)\b)|${onlyVerbs})\b`, (_, who, verb) => `${who} ${inForm(verb, 'third')}`, 'one of 后面用复数名词，但动词用单数。'],
]

/** The verb that goes with its subject. */
// biome-ignore format: a table
export const agreement: readonly Mistake[] = [
  [re`^(both (?:of )?my (?:${relatives})) (is|was)\b`, (_, who, be) => `${who} ${/is/i.test(be ?? '') ? 'are' : 'were'}`, 'both 后面是复数。'],
  [re`^(every (?:${thing})) have\b(?! to be\b)`, '$1 has', 'every 后面是单数，动词用单数。'],
  [re`${start}(everyone|everybody) have (?=to\b|(?:their|his) own\b)`, '$1 has ', 'everyone、everybody 是单数，用 has。', isWish],
  [re`${start}(${others}) ((?:${adverb}) )?(${thirds})\b(?! and\b)`, (_, who, often = '', verb) => `${who} ${often}${inForm(verb, 'base')}`, dropsS],
  [re`${start}(${others}) has\b`, '$1 have', 'I、you、we、they 后面用 have。'],
  [re`${start}(we|they|you) was\b`, '$1 were', 'we、you、they 后面用 were。'],
  [re`${start}(we|they|you) is\b`, '$1 are', 'we、you、they 后面用 are。'],
  [re`${start}(he|she|it) (are|were)(?= (?:a|an|the|my|very|so|in|at|from|not|always)\b)`, (_, who, be) => `${who} ${/are/i.test(be) ? 'is' : 'was'}`, 'he、she、it 后面用 is、was。', /\b(?:if|wish|though|suppose|were)\b/i],
  [re`^(everyone|everybody|everything|someone|nobody|the news|(?:${whose}) hair) (are|were)\b`, (_, who, be) => `${who} ${/are/i.test(be ?? '') ? 'is' : 'was'}`, '这个主语是单数。', /\b(?:if|wish|though|suppose)\b/i],
  [re`^((?:these|those) (?:${manyThings}|clothes|people|flowers|trousers)) (is|was)\b`, (_, who, be) => `${who} ${/is/i.test(be ?? '') ? 'are' : 'were'}`, '主语是复数时用 are、were。'],
  [re`${start}i (?:is|are)\b(?! for\b)`, 'I am', 'I 后面用 am。'],
  [re`${start}(he|she|it|(?:${whose}) (?:${relative})) (?:don't|do not)\b`, "$1 doesn't", "he、she、it 用 doesn't。", isWish],
  [re`^(the (?:${thing}|battery|screen|weather|food|shop|train|teacher|doctor)) (?:don't|do not)\b`, "$1 doesn't", "主语是单数时用 doesn't。"],
  [re`${start}(${others}) (?:doesn't|does not)\b`, "$1 don't", "I、you、we、they 用 don't。"],
  [re`^(do) (?=(?:he|she|it|(?:${whose}) (?:${relative})) (?:${onlyVerbs}|${state}|have|work|play)\b)`, 'Does ', 'he、she、it 的问句用 does。'],
  [re`^(does) (?=(?:you|we|they|(?:${whose}) (?:${relatives}))\b)`, 'Do ', 'you、we、they 的问句用 do。'],
  [re`^((?:${whose}) (?:${relatives})) (is|was)\b`, (_, who, be) => `${who} ${/is/i.test(be) ? 'are' : 'were'}`, '主语是复数时用 are、were。'],
  [re`^((?:${whose}) (?:${relatives}) (?:(?:${adverb}) )?)(${thirds})\b(?= (?:to|me|us|it|very|in|at|a|the|my|their)\b)`, (_, who, verb) => `${who}${inForm(verb, 'base')}`, '主语是复数时，动词不加 -s。'],
  [re`${start}(${people}) (is|was|has)\b`, (_, who, verb) => `${who} ${{ is: 'are', was: 'were', has: 'have' }[verb?.toLowerCase() ?? '']}`, 'people 是复数。'],
  [re`(?<=, (?:and|but|because|so) )(${people}) (is|was|has)\b`, (_, who, verb) => `${who} ${{ is: 'are', was: 'were', has: 'have' }[verb?.toLowerCase() ?? '']}`, 'people 是复数。'],
  [re`^(${people}) (likes|wants|needs|knows|thinks|lives|goes|loves)\b`, (_, who, verb) => `${who} ${inForm(verb, 'base')}`, 'people 是复数，动词不加 -s。'],
  [re`^there (?:is|was) (?=(?:many|several) (?!a\b|an\b))`, (all) => (/is/i.test(all) ? 'There are ' : 'There were '), '后面是复数时用 there are。'],
  [re`^is there (any|many) (?=(?:people|${manyThings})\b)`, 'Are there $1 ', '后面是复数时用 are there。'],
  [re`^where is (?=(?:${whose}) (?:trousers|glasses|shoes|keys|jeans|socks|friends|parents|books)\b)`, 'Where are ', '主语是复数时用 are。'],
  [re`^there (is|was) (?=(?:a lot of|lots of|some) (?:people|tourists|students|children|${manyThings})\b)`, (_, be) => (/is/i.test(be ?? '') ? 'There are ' : 'There were '), '后面是复数时用 there are。'],
  [re`^there (are|were) (?=an? (?:(?:big|small|new|old|beautiful|tall|good|nice|large|little) )?(?:${thing}|river|lake|park|school|supermarket|shop|hospital|bridge)${after})`, (_, be) => (/are/i.test(be ?? '') ? 'There is ' : 'There was '), '后面是单数时用 there is。'],
  [re`^the ((?:children|students|teachers|parents|boys|girls)) (is|was)\b`, (_, who, be) => `The ${who} ${/is/i.test(be ?? '') ? 'are' : 'were'}`, '主语是复数时用 are、were。'],
  [re`^(this|that) (?=(?:shoes|clothes|${manyThings}) (?:are|were)\b)`, (_, one) => (/this/i.test(one ?? '') ? 'These ' : 'Those '), 'this、that 后面用单数；复数用 these、those。'],
  [re`^(if (?:he|she|it)) have\b(?! (?:to be|been)\b)`, '$1 has', 'he、she、it 后面用 has。'],
  [re`^((?:${whose}) (?:${relative})) (?:he|she) (?=(?:is|was|has|${thirds})\b)`, '$1 ', '主语已经有了，不用再加 he 或 she。'],
  [re`\b(?:is|are|am) (belong to|consist of|depend on)\b`, (_, verb = '') => `${inForm(verb.split(' ')[0] ?? '', 'third')} ${verb.split(' ')[1]}`, '实义动词前面不加 be。', /^(?!.*\b(?:it|he|she|book|family|this|that|team|house|bag|class) (?:is) )/i],
  [re`^there (is|was) (?=(?:two|three|four|five|six|seven|eight|nine|ten) (?:people|students|bedrooms|${manyThings})\b(?! (?:ago|left|to go)\b))`, (_, be) => (/is/i.test(be) ? 'There are ' : 'There were '), '后面是复数时用 there are。'],
]
