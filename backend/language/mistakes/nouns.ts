/*
 * Corrects the number of English nouns and the articles before them, with the reason in Chinese.
 * Every rule pairs a pattern with a replacement and an explanation. Word lists are spliced into
 * the patterns, and matched words return through $1 templates or through callbacks that use
 * toPlural, toSingular or withoutPlurals. Callbacks take groups by position, so a new capturing
 * group shifts their arguments. The "one of" rule cuts three characters off the front of `after`
 * and one off its end to reuse its alternatives, so that string must keep its outer wrapping. A
 * job without its article gets "an" before a vowel letter, otherwise "a".
 */
import { after, end, job, manyThings, number, start, thing, toPlural, toSingular, whose } from './classes'
import { type Mistake, re } from './Mistake'

/**
 * Shared by the rules for a countable noun left in the singular. The "ago" rule simply adds an s,
 * "3 day ago" to "3 days ago", which works because its six time words are all regular; the rules
 * built on `thing` go through toPlural instead.
 */
const plural = '两个以上，名词用复数。'
/**
 * Given where a plural from withoutPlurals is turned back. After these or those at the start,
 * three words change together: "Those homeworks were" becomes "That homework was". The general
 * rule changes the noun alone, "many advices" to "a lot of advice", and so stands back when are,
 * were, have or do follows, as that verb would no longer agree.
 */
const uncountable = '这是不可数名词，没有复数。'
/**
 * Two rules share this and repair differently: "an information" becomes "some information", while
 * a noun with an adjective just loses its article, "a good news" to "good news". The second needs
 * `end` right behind the noun.
 */
const withoutNumber = '这是不可数名词，前面不加 a。'
/**
 * The word before "many" decides the repair. After how, too or so it becomes much, "how many
 * advices" to "how much advice"; elsewhere it becomes "a lot of". "How many time" has its own
 * rule, which also demands a question such as "do you need", since time can be counted in other
 * senses.
 */
const notMany = '不可数名词用 much 或 a lot of，不用 many。'
/**
 * The keys are joined into three patterns and then looked up with the matched word in lower case.
 * A key must therefore be lower case and free of regex signs; with a capital in it the lookup
 * would miss and "undefined" would land in the sentence. A new entry extends those three rules,
 * but not the a/an rule, which lists its nouns itself.
 */
export const withoutPlurals: Readonly<Record<string, string>> = {
  advices: 'advice',
  informations: 'information',
  homeworks: 'homework',
  furnitures: 'furniture',
  luggages: 'luggage',
  equipments: 'equipment',
  knowledges: 'knowledge',
}
/**
 * Bare alternatives without a group, so a pattern must put brackets around them. Two rules read
 * the list after "many": "too many money" becomes "too much money", and "many money" becomes "a
 * lot of money". The second refuses how, too and so in front, or "too many money" could turn into
 * "too a lot of money".
 */
const stuff =
  'money|water|information|homework|furniture|rain|snow|traffic|knowledge|advice|luggage|work|fun|bread|rice|milk'
/** Written with a vowel and spoken with one; "useful" and "one" begin with a consonant. Of capital letters one can't say. */
const vowel =
  '(?!(?:one|once|information|advice|equipment|or|as|at|is|in|are|an|of|if|on|it|and|all|each|even|after|also|any|am|about)\\b|one-|eu)(?:[aeioAEIO]|u(?:gl|m|n(?![ai])|p|rg|lt|nk))[a-z]{2,}'
/** Spoken as they are written. */
const consonant =
  '(?!h(?:our|on|eir|er|ist|yst|ot|ab)|x-)[bcdfghjklmnpqrstvwxyzBCDFGHJKLMNPQRSTVWXYZ][a-z]*[aeiouy][a-z]+'

/** Numbers and articles. */
// biome-ignore format: a table
export const nouns: readonly Mistake[] = [
  [re`(?<![\w'’-])an? (information|advice|homework|furniture|luggage|equipment)${after}`, 'some $1', withoutNumber],
  [new RegExp(`(?<!\\b(?:[Vv]itamin|[Pp]lan|[Gg]rade|[Cc]lass|[Gg]roup|[Tt]ype|[Oo]ption|[Ss]ection|[Pp]art|[Pp]oint|from|[Nn]umber|[Ll]etter|[Ll]ine|[Hh]epatitis) |[\\w'’.&/-])([Aa]) (?=${vowel}\\b|(?:hour|honest)\\b)`, 'g'), '$1n ', '读音以元音开头，用 an。'],
  [new RegExp(`(?<![\\w'’.&/-])([Aa])n (?=${consonant}\\b|(?:university|uniform|useful|used|European|union|unit)\\b|one-)`, 'g'), '$1 ', '读音以辅音开头，用 a。'],
  [re`(?<!\b(?:number|no\.|room|page|unit|chapter|bus|line|lesson|part|book|one or|one|day|at|the|a|an|top|by|of) |-)\b(${number}) (${thing})${after}`, (_, many, noun) => `${many} ${toPlural(noun ?? '')}`, plural],
  [re`\b(many|several|a few|a lot of|lots of|how many|too many) (${thing})${after}`, (_, many, noun) => `${many} ${toPlural(noun ?? '')}`, plural, /\b(?:a lot of|lots of) (?:egg|apple|banana|potato|tomato|orange|party|game|film|dog|watch|country|class|person|story|song|problem)\b/i],
  [re`\b(these|those) (${thing})${after}`, (_, these, noun) => `${these} ${toPlural(noun ?? '')}`, 'these、those 后面用复数。'],
  [re`\b(all (?:the|my|our)) (${thing})(?= (?:are|were|have|like|want)\b)`, (_, all, noun) => `${all} ${toPlural(noun ?? '')}`, 'all 后面的可数名词用复数。'],
  [re`^every people (like|love|know|want|need)s?\b`, 'Everyone $1s', '“每个人”是 everyone。'],
  [re`\b(one of (?:${whose}|the)(?: best| good| old)?) (friend|classmate|teacher|student|brother|sister|colleague|cousin|book|song|film|movie|city|child)(?=(?: (?:lives?|likes?|works?|wants?|has|have)\b)|${after.slice(3, -1)})`, (_, one, noun) => `${one} ${toPlural(noun ?? '')}`, 'one of 后面用复数名词。'],
  [re`\b(every|each) (${manyThings})${after}(?!['’])`, (_, every, nouns) => `${every} ${toSingular(nouns ?? '')}`, 'every、each 后面用单数。', /\b(?:every|each) (?:people|dishes|men|women)\b/i],
  [re`^(these|those) (${Object.keys(withoutPlurals).join('|')}) (are|were)\b`, (_, these, noun, be) => `${/these/i.test(these ?? '') ? 'This' : 'That'} ${withoutPlurals[noun?.toLowerCase() ?? '']} ${/are/i.test(be ?? '') ? 'is' : 'was'}`, uncountable],
  [re`\b(so|too|how) many (${Object.keys(withoutPlurals).join('|')})\b`, (_, so, noun) => `${so} much ${withoutPlurals[noun?.toLowerCase() ?? '']}`, notMany],
  [re`\bmany kind of\b`, 'many kinds of', plural],
  [re`\b(${number}|\d+) (day|week|month|year|hour|minute) ago\b`, '$1 $2s ago', plural],
  [re`\b(i|he|she|(?:${whose}) \w+) (have|has|had) ((?:long|short|black|brown|white|curly|blonde)(?: (?:black|brown|white|curly|blonde))?) hairs${after}`, '$1 $2 $3 hair', '说头发时，hair 不可数。'],
  [re`\ba lot (money|time|water|knowledge|information|homework|people|friends|books|things)${after}`, 'a lot of $1', '名词前面用 a lot of。', /\b(?:say|says|said|think|thinks)\b/i],
  [re`\b(ask|asked) (you|me|him|her|us|them) some question${end}`, '$1 $2 some questions', plural],
  [re`\bmake friend with\b`, 'make friends with', '“交朋友”是 make friends。'],
  [re`\b(works?|worked|working) as (${job})${end}`, (_, work, noun) => `${work} as ${/^[aeiou]/i.test(noun ?? '') ? 'an' : 'a'} ${noun}`, '说职业时，前面要加 a 或 an。'],
  [re`\bsee doctor${end}`, 'see a doctor', '可数名词单数前面要加 a。'],
  [re`^(i|we|they) have not (money|time|friends|brothers|sisters)\b`, '$1 have no $2', '名词前面用 no；或者说 don’t have。'],
  [re`\bmany works to do\b`, 'a lot of work to do', notMany],
  [re`\bhow many time (?=(?:do|did) (?:you|we|they|i) (?:need|have|spend)\b)`, 'how much time ', notMany],
  [re`\b(many )?(${Object.keys(withoutPlurals).join('|')})\b(?! (?:are|were|have|do)\b)`, (_, many, noun) => `${many ? 'a lot of ' : ''}${withoutPlurals[noun?.toLowerCase() ?? '']}`, uncountable],
  [re`\b(how|too|so) many (${stuff})${after}`, '$1 much $2', notMany],
  [re`(?<!\b(?:not|as|how|too|so|very|the|these|those|${whose}) )\bmany (${stuff})${after}`, 'a lot of $1', notMany],
  [re`\b((?:there are|there were|have|has|had|met|meet|know) (?:too |so )?)much (people|friends|books|students|things|cars|questions|problems)${after}`, '$1many $2', '可数名词用 many，不用 much。'],
  [re`(?<![\w'’-])an? ((?:very )?(?:good|bad|great|nice|beautiful|terrible|lovely|fine|interesting) (?:news|weather|scenery|advice|information|homework|furniture|luggage))${end}`, '$1', withoutNumber],
  [re`\ba lots of\b`, 'a lot of', 'a lot of 或 lots of。'],
  [re`\b(two|three|many|some|these|those|several|my|his|her) (childrens|childs|mans|womans|tooths|foots|sheeps)\b(?!['’])(?! (?:name|school|room|hand)\b)`, (_, many, noun) => `${many} ${{ childrens: 'children', childs: 'children', mans: 'men', womans: 'women', tooths: 'teeth', foots: 'feet', sheeps: 'sheep' }[noun?.toLowerCase() ?? '']}`, '这个名词的复数不规则。'],
  [re`\bmost of (people|students|children|parents|teachers|young people)\b(?!['’])`, 'most $1', '泛指“大多数…”时，most 后面不加 of。'],
  [re`^almost (people|students|children)\b`, 'Almost all $1', 'almost 是副词；“几乎所有的”是 almost all。'],
  // Who somebody is
  [re`${start}((?:i am|i'm|he is|he's|she is|she's) )(${job})(?= (?:in|at|from) (?:the |a |an |my |our )?[a-z])`, (_, is, noun) => `${is}${/^[aeiou]/i.test(noun ?? '') ? 'an' : 'a'} ${noun}`, '说职业时，前面要加 a 或 an。'],
  [re`${start}((?:i am|i'm|he is|he's|she is|she's) )(${job})${end}(?!, (?!(?:i|he|she|but|and i|and he|and she)\b))`, (_, is, noun) => `${is}${/^[aeiou]/i.test(noun ?? '') ? 'an' : 'a'} ${noun}`, '说职业时，前面要加 a 或 an。'],
  [re`\b((?:want|wants|wanted|hope|hopes|would like) to (?:be|become) |(?:my|his|her) (?:\w+ )?(?:mother|father|sister|brother|wife|husband|friend|aunt|uncle) (?:is|was) )(${job})${end}(?!, )`, (_, is, noun) => `${is}${/^[aeiou]/i.test(noun ?? '') ? 'an' : 'a'} ${noun}`, '说职业时，前面要加 a 或 an。'],
  [re`${start}(i am|i'm|he is|he's|she is|she's) ((?:very )?good) (${job}|cook|swimmer|basketball player|football player)${end}`, '$1 a $2 $3', '可数名词单数前面要加 a。'],
  [re`\b(when (?:i|he|she) was) (child|student|boy|girl|baby|kid|little boy|little girl|young girl|young boy)${end}`, '$1 a $2', '可数名词单数前面要加 a。'],
  [re`\b(go|goes|went|going) to (gym|cinema|supermarket|library|airport|toilet|zoo|office)${after}`, '$1 to the $2', '这些地点前面要加 the。'],
  [re`\b(from|in|to|of) the china${end}`, '$1 China', '国名 China 前面不加 the。'],
]
