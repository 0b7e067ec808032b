import nlp from 'compromise'

/**
 * Corrects what Chinese speakers often get wrong in a sentence. A rule that isn't sure says nothing: a learner believes
 * what a coach says.
 */
export interface Correction {
  text: string
  /** What changed. Only this may be shown as right: the rest of the sentence can hold mistakes that no rule knows. */
  changes: Change[]
}

export interface Change {
  wrong: string
  right: string
  reason: string
}

type View = ReturnType<typeof nlp>

/** Irregular verbs as if they were regular. To the spelling, some of them look like other words: "telled", "yelled". */
export const wrongPast =
  /\b(goed|comed|eated|buyed|teached|catched|thinked|runned|speaked|taked|maked|writed|drinked|finded|telled|sleeped|feeled|leaved|gived|sitted|choosed|falled|bringed|rided|drived|standed|forgetted|builded|spended|sended|losed|meeted|swimmed|knowed|growed|throwed|keeped|drawed|winned|breaked|weared|heared)\b/gi

// What follows a verb, by verb. The words themselves are data: a developer adds a line, never a branch.
const objects: Record<string, string> = { you: 'you', he: 'him', she: 'her', they: 'them', we: 'us' }
const subjects: Record<string, string> = { me: 'I', him: 'he', her: 'she', us: 'we', them: 'they', you: 'you' }
const feelings: Record<string, string> = {
  boring: 'bored',
  interesting: 'interested',
  exciting: 'excited',
  surprising: 'surprised',
  tiring: 'tired',
  disappointing: 'disappointed',
  confusing: 'confused',
  embarrassing: 'embarrassed',
  worrying: 'worried',
}
const causes = Object.fromEntries(Object.entries(feelings).map(([thing, person]) => [person, thing]))
const withoutPlural: Record<string, string> = {
  advices: 'advice',
  informations: 'information',
  homeworks: 'homework',
  furnitures: 'furniture',
  luggages: 'luggage',
  equipments: 'equipment',
  knowledges: 'knowledge',
}
const participles: Record<string, string> = {
  went: 'gone',
  saw: 'seen',
  did: 'done',
  ate: 'eaten',
  took: 'taken',
  wrote: 'written',
  gave: 'given',
  broke: 'broken',
  spoke: 'spoken',
  drove: 'driven',
  knew: 'known',
  forgot: 'forgotten',
  chose: 'chosen',
  fell: 'fallen',
  began: 'begun',
  drank: 'drunk',
  flew: 'flown',
  grew: 'grown',
  wore: 'worn',
  came: 'come',
  became: 'become',
}
const any = (record: Record<string, string>) => Object.keys(record).join('|')

/** A word alone needn't look like what it is. */
const as = (word: string, kind: 'Noun' | 'Verb') => nlp(word).tag(kind) as View

type Form = 'Infinitive' | 'PresentTense' | 'PastTense' | 'Gerund'
const conjugate = (verb: string, form: Form): string =>
  (as(verb, 'Verb').verbs().conjugate()[0] as Partial<Record<Form, string>> | undefined)?.[form] ?? verb
const upper = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)
const a = (word: string) => (/^(?:[aeio]|u(?!ni|s[aeiu])|hour|honest)/i.test(word) ? 'an' : 'a')

/** Where a subject stands. Elsewhere the words may be right: "The man who called you was tall." */
const clause = '(^|, |\\b(?:and|but|because|so|when) )'
/** Where nothing before it belongs to the subject, either: "Tom and she have time", "Helping old people is good." */
const newClause = '(^|, (?:and )?|\\b(?:but|because|so|when) |\\b(?:is|are|was|were) (?:\\w+ ){1,2}and )'

const places = 'station|airport|hotel|school|office|party|bus stop|restaurant|hospital'
const machines = 'lights?|TV|television|computer|radio|fan|air conditioner'

/** By words alone. */
// biome-ignore format: a table
const phrases: [RegExp, string | ((all: string, one: string, two: string, three: string, four: string) => string), string][] = [
  [/\b((?:al|even )?though\b[^.,;!?]+,) but\b/gi, '$1', 'although 和 but 只用一个。'],
  [/\b(because\b[^.,;!?]+,) so\b/gi, '$1', 'because 和 so 只用一个。'],
  [
    /\b(I|you|we|they|he|she) very (like|love|miss|enjoy|hate|want|hope|admire|respect|appreciate)(s|d)?\b([^.,;!?]*)/gi,
    (_, one, verb, end, rest) =>
      `${one} ${end || !/^(?:he|she)$/i.test(one) ? verb + (end ?? '') : conjugate(verb, 'PresentTense')}${rest} very much`,
    'very 不能修饰动词；把 very much 放在句末。',
  ],
  [/\b(I|you|we|they|he|she) (likes?|loves?) (play|watch|read|eat|sing|go|make|learn|buy|speak|write|listen)(?= (?!and\b|or\b|with\b)\w)/gi, '$1 $2 to $3', '两个动词之间要加 to。'],
  [/\b(I am|I'm|you are|we are|they are) agree\b/gi, (_, who) => `${who.split(/[ ']/)[0]} agree`, 'agree 是动词，前面不加 be。'],
  [/\b(discuss(?:ed|es|ing)?) about\b/gi, '$1', 'discuss 后面直接接宾语，不加 about。'],
  [/\bmarried with\b/gi, 'married to', '“和某人结婚”是 be married to。'],
  [
    new RegExp(`\\b(open|close) (the|your|my) (${machines})\\b`, 'gi'),
    (_, verb, the, thing) => `turn ${/open/i.test(verb) ? 'on' : 'off'} ${the} ${thing}`,
    '电器和灯用 turn on、turn off。',
  ],
  [/\bmore ((?:bett|(?:tall|old|young|bigg|small|cheap|fast|easi|hard|high|low|strong|happi|long|short))er|worse)\b/gi, '$1', '已经是比较级，不再加 more。'],
  [/\b(look(?:ing)? forward to) (hear|see|meet|visit|work|get|receive|go)\b/gi, (_, look, verb) => `${look} ${conjugate(verb, 'Gerund')}`, 'look forward to 后面用 -ing 形式。'],
  [/\b(wants?|wanted) that (you|he|she|they|we) (\w+)/gi, (_, want, who, verb) => `${want} ${objects[who.toLowerCase()]} to ${conjugate(verb, 'Infinitive')}`, '“想让某人做”是 want somebody to do。'],
  [/\b(suggest(?:ed|s)?) (me|him|her|us|them|you) to\b/gi, (_, suggest, who) => `${suggest} that ${subjects[who.toLowerCase()]}`, 'suggest 后面接 that 从句。'],
  [/\bsaid (me|him|her|us|them)\b/gi, 'told $1', '“告诉某人”用 tell，不用 say。'],
  [/^how to say (.+)\?$/i, 'How do you say $1?', '问句要说 How do you say …？'],
  [/\bthere (?:have|has) (an?|one)\b/gi, 'there is $1', '“某处有某物”用 there is，不用 have。'],
  [/\bthere (?:have|has) (?!been|to|ever|always|never)/gi, 'there are ', '“某处有某物”用 there are，不用 have。'],
  [/^(in|on|at) ((?:my|our|the|this) [\w ]+?) (?:has|have) (an?|many|some|lots) ([^.,;!?]+)/gi, (_, at, place, many, things) => `There ${/^a/i.test(many) ? 'is' : 'are'} ${many} ${things} ${at.toLowerCase()} ${place}`, '“某处有某物”用 there is、there are。'],
  [new RegExp(`\\b((?:I am|I'm|I was|(?:we|they|you) (?:are|were)|(?:he|she) (?:is|was))(?: so| very| really| quite)?) (${any(feelings)})(?= (?:in|about|at|with|by|to|when|because|that|and|but)\\b|[.,!?]|$)`, 'gi'), (_, who, thing) => `${who} ${feelings[thing.toLowerCase()]}`, '人的感受用 -ed，事物的特点用 -ing。'],
  [new RegExp(`\\b((?:film|movie|book|story|lesson|class|game|trip|news|show|job) (?:is|was)(?: so| very| really| quite)?) (${any(causes)})(?=[.,!?]|$)`, 'gi'), (_, thing, person) => `${thing} ${causes[person.toLowerCase()]}`, '人的感受用 -ed，事物的特点用 -ing。'],
  [/\b(been|go|goes|went|going|come|came) to (there|here|home|abroad|downtown)\b/gi, '$1 $2', 'home、there、abroad 前面不加 to。'],
  [/\b(go|goes|went|going) to (shopping|swimming|fishing|skiing|camping|hiking|dancing)\b/gi, '$1 $2', 'go shopping 中间不加 to。'],
  [/\bwill back\b/gi, 'will go back', 'back 不是动词；说 go back 或 come back。'],
  [new RegExp(`\\b(arrived?s?) to (?=(?:the |my )?(?:${places})\\b)`, 'gi'), '$1 at ', '到达小地点用 arrive at。'],
  [/\b(arrived?s?) to\b/gi, '$1 in', '到达城市或国家用 arrive in。'],
  [/\b(depend(?:s|ed)?) (?:of|from)\b/gi, '$1 on', 'depend 后面用 on。'],
  [/\bgood in (?=(?:maths?|english|chinese|sports?|music|\w+ing)\b)/gi, 'good at ', '“擅长”是 be good at。'],
  [/\b(listen(?:s|ed|ing)?) (?=(?:the |pop |some |my )?(?:music|songs?|radio|news|teacher)\b|(?:me|him|her|them)\b)/gi, '$1 to ', 'listen 后面先加 to 再接宾语。'],
  [/\b(wait(?:s|ed|ing)?) (?=(?:me|him|her|them|us)\b|the (?:bus|train|taxi)\b)/gi, '$1 for ', '“等某人”是 wait for。'],
  [/(?<!\bnor )\b(I|you|we|they) has\b/gi, '$1 have', 'I、you、we、they 后面用 have。'],
  // "All the money I had went to them" is right: the subject has to begin its clause.
  [new RegExp(`(^|, |\\b(?:and|but|because|so|yesterday) )(I|you|we|they|he|she) (?:have|has) (${any(participles)})\\b(?=[^,;]*\\b(?:yesterday|last|ago)\\b)`, 'gi'), '$1$2 $3', '说明了过去的时间，用一般过去时，不加 have。'],
  [/(^|, |\b(?:and|but|because|so) )((?:I|we|you) have(?: never| just| already)?) went (?=there\b|to (?!bed\b|sleep\b))/gi, '$1$2 been ', '“去过某地”是 have been；have gone 表示去了还没回来。'],
  [new RegExp(`(^|, |\\b(?:and|but|because|so) )((?:I|you|we|they|he|she) (?:have|has|had)(?:n't| not| never| already| just)?) (${any(participles)})\\b`, 'gi'), (_, before, who, verb) => `${before}${who} ${participles[verb.toLowerCase()]}`, 'have 后面用过去分词。'],
  [/\bI have (\w+) years old\b/gi, 'I am $1 years old', '年龄用 be，不用 have。'],
  [/\b(he|she) has (\w+) years old\b/gi, '$1 is $2 years old', '年龄用 be，不用 have。'],
  [/\b(prices? (?:is|are|was|were)(?: so| very| too| really)?) (expensive|cheap)\b/gi, (_, price, size) => `${price} ${/cheap/i.test(size) ? 'low' : 'high'}`, '价格用 high、low；东西才用 expensive、cheap。'],
  [/\bI have ever\b/gi, 'I have', '肯定句里不用 ever。'],
  [/^me and (my \w+|[A-Z]\w+)\b/i, (_, other) => `${upper(other)} and I`, '作主语用 I，并且把别人放在前面。'],
  [/\b((?:asks?|asked|tells?|told) (?:me|him|her|us|them)) that (?=where|what|when|why|how|who)/gi, '$1 ', '疑问词前面不加 that。'],
  [/\b(can|could|will) success\b/gi, '$1 succeed', 'success 是名词；动词是 succeed。'],
  [/\b(can|could|must|should|might) to (?=[a-z])/gi, '$1 ', '情态动词后面直接接动词原形。'],
  [new RegExp(`\\b(many )?(${any(withoutPlural)})\\b`, 'gi'), (_, many, word) => `${many ? 'a lot of ' : ''}${withoutPlural[word.toLowerCase()]}`, '这是不可数名词，没有复数。'],
  [/\bfor your help me\b/gi, 'for helping me', '介词 for 后面用 -ing 形式。'],
  [/\b(know|knows|tell me|wonder|remember|ask (?:him|her|them)) (what|where|who|when|how) (is|are|was|were) ((?:the|my|your|his|her|this|that|their) \w+|he|she|it|they)(?=[.,!?]|$)/gi, '$1 $2 $4 $3', '宾语从句用陈述语序，动词放在后面。'],
  [/^(what|where|when|why|how) (you|we|they) (?=(?:want|live|like|think|go|work|do|need|eat|study|mean|feel|come|get|play)\b)/i, '$1 do $2 ', '特殊疑问句要加助动词 do。'],
  [/\b(he|she|it|(?:my|your|his|her) (?:mother|father|mom|dad|sister|brother|friend|teacher|boss|wife|husband|son|daughter)) don't\b/gi, "$1 doesn't", "he、she、it 用 doesn't。"],
  [/\b(in|since|before) (english|chinese|japanese|french|german)\b/g, (_, at, name) => `${at} ${upper(name)}`, '语言名称首字母大写。'],
  [/\b(english|chinese|japanese|french|monday|tuesday|wednesday|thursday|friday|saturday|sunday|january|february|april|june|july|august|september|october|november|december)\b/g, (word) => upper(word), '语言、星期和月份的首字母大写。'],
  [/\bat ((?:19|20)\d\d)\b/gi, 'in $1', '年份前面用 in。'],
  [/ on ((?:next|last|this|every) (?:\w+day|week|month|year))\b/gi, ' $1', 'next、last、this、every 前面不加介词。'],
  [/\b(sings?|speaks?|plays?|cooks?|dances?|swims?|drives?|writes?)((?: \w+)?(?: very| so| really)?) good\b/gi, '$1$2 well', '修饰动词用 well，不用 good。'],
  [/\b(prefers? [\w ]+?) than\b/gi, '$1 to', '“比起…更喜欢”是 prefer … to …。'],
  [/\b(when (?:I|he|she) was) (child|student|boy|girl|baby|kid)\b/gi, '$1 a $2', '可数名词单数前面要加 a。'],
  [/\b(for|of|about|without|by|after|before) (tell|give|come|eat|go|take|see|buy|make|learn|do|invite|teach|bring|speak|become)\b/gi, (_, at, verb) => `${at} ${conjugate(verb, 'Gerund')}`, '介词后面用 -ing 形式。'],
  [/(?<!\b(?:am|is|are|was|were|be|get|got|been|'m|not) )\bused to (\w+ing)\b(?<!thing|bring|sing)/gi, (_, verb) => `used to ${conjugate(verb, 'Infinitive')}`, '“过去常常”是 used to 加动词原形。'],
  [/\b(am|is|are) go to\b/gi, '$1 going to', '打算做某事是 be going to。'],
  [/\b(I am|I'm|we are|they are|you are) not (understand|like|know|want|have|think|agree|need|remember)\b/gi, (_, who, verb) => `${who.split(/[ ']/)[0]} don't ${verb}`, "实义动词的否定用 don't，不用 be not。"],
  [/\b(he|she) (?:is) not (understand|like|know|want|have|think|agree|need|remember)\b/gi, "$1 doesn't $2", "实义动词的否定用 doesn't，不用 be not。"],
  [/\bplease to (?=[a-z])/gi, 'please ', 'please 后面直接用动词原形。'],
  [/\b((?:told|tells?|asked|asks?) (?:me|us|him|her|them)) don't\b/gi, '$1 not to', '“叫某人不要做”是 tell somebody not to do。'],
  [/\btoo much (?=(?:expensive|big|small|hot|cold|difficult|easy|tired|busy|heavy|far|loud|late)\b)/gi, 'too ', '形容词前面用 too，不用 too much。'],
  [/\bhow long time\b/gi, 'how long', 'how long 已经表示“多长时间”。'],
  [/\b(go|goes|went|going) to (gym|cinema|park|bank|hospital|supermarket|library|airport|beach|doctor|toilet)\b/gi, '$1 to the $2', '这些地点前面要加 the。'],
  [/\b(hobby is) (\w+)\b(?<!ing)/gi, (all, hobby, verb) => (nlp(verb).has('#Infinitive') ? `${hobby} ${conjugate(verb, 'Gerund')}` : all), '爱好是做某事，用 -ing 形式。'],
  [/\b(I|he|she|it|we|they|you) (very|so|too) (?=(?:tall|happy|sad|tired|busy|beautiful|hungry|angry|good|nice|expensive|big|small|hot|cold|difficult|easy|kind|friendly|handsome)\b)/gi, (_, who, much) => `${who} ${{ i: 'am', he: 'is', she: 'is', it: 'is' }[who.toLowerCase()] ?? 'are'} ${much} `, '形容词作谓语时，前面要加 be。'],
  [wrongPast, (word) => conjugate(word.replace(/(?:nn|tt|mm)ed$/, (end) => end.charAt(0)).replace(/ed$/, '').replace(/^(com|tak|mak|writ|leav|giv|choos|rid|driv|los)$/, '$1e'), 'PastTense'), '不规则动词的过去式要单独记。'],
  [new RegExp(`${newClause}((?:I think |in (?:\\w+ ){1,2})?(?:how |the |so |many |most |some |local |young |old )*people) (is|was)\\b`, 'gi'), (_, before, people, verb) => `${before}${people} ${/is/i.test(verb) ? 'are' : 'were'}`, 'people 是复数。'],
  [new RegExp(`${clause}(we|they|you) was\\b`, 'gi'), '$1$2 were', 'we、you、they 后面用 were。'],
  [new RegExp(`${newClause}(he|she|it) have\\b`, 'gi'), '$1$2 has', 'he、she、it 后面用 has。'],
  [new RegExp(`${clause}(I|we|they|you) (likes|wants|needs|loves|goes|knows|thinks|lives|plays|works|comes|eats)\\b`, 'gi'), (_, before, who, verb) => `${before}${who} ${conjugate(verb, 'Infinitive')}`, '只有主语是 he、she、it 时，动词才加 -s。'],
  [/\b(if (?:I|you|we|they)) will (?=\w)/gi, '$1 ', 'if 条件句用一般现在时表示将来。'],
  [/\b(if (?:he|she|it)) will (\w+)/gi, (_, who, verb) => `${who} ${conjugate(verb, 'PresentTense')}`, 'if 条件句用一般现在时表示将来。'],
  [/\bI am (live in|work (?:in|at|for)|like(?! (?:my|your|his|her|our|their|him|you|them|an?|the|that|this)\b)|want|think|know|have|study)\b/gi, 'I $1', '实义动词前面不加 be。'],
  [/\ba (?=[aeio](?!ne\b|nce\b|uro)|u(?!ni|s[aeiu]|rin)|hour\b|honest)/gi, 'an ', '元音前面用 an。'],
  [/\ban (?=uni(?!n|m)|use|euro)/gi, 'a ', '读音以辅音开头，用 a。'],
  [
    /^(I|we|they|you) (live|work|study|learn|play|know|teach|stay)\b(.*\b(?:since|for (?:\w+ )+(?:years|months|weeks|days))\b)/i,
    (_, who, verb, rest) => `${who} have ${conjugate(verb, 'PastTense')}${rest}`,
    '从过去一直到现在，用现在完成时。',
  ],
  [/^you (?=(?:like|want|know|have|live|play|speak|need) .*\?$)/i, 'Do you ', '一般疑问句以 do 开头。'],
]

const person =
  '(mother|father|mom|dad|sister|brother|friend|teacher|boss|wife|husband|son|daughter|grandmother|grandfather|aunt|uncle|cousin|roommate)'
const who = '(i|you|we|they|he|she|it)'
const often = '(always|usually|often|sometimes|never|also|really)?'
const longAgo =
  /\b(yesterday|last (?:night|week|month|year|summer|winter|spring|weekend|\w+day)|(?:days?|weeks?|months?|years?|hours?) ago)\b/i

const toForm = (form: Form) => (match: View) => {
  const verb = match.text('normal')
  const couldBePast =
    /^(put|cut|let|hit|hurt|set|cost|bet|bid|cast|quit|spread|read|shut|wound|burst|beat|found|fell|bore)$/.test(verb)
  if (!couldBePast) match.replaceWith(conjugate(verb, form))
}
const toPlural = (match: View) => {
  if (!match.has('(#Uncountable|percent|chicken|/o.clock/|/s$/)'))
    match.replaceWith(as(match.text('normal'), 'Noun').nouns().toPlural().text())
}

/** By the kinds of words. What stands in square brackets is changed. The last column: what else the sentence must have. */
const patterns: [string, (match: View) => void, string, RegExp?][] = [
  [`^${who} [#Infinitive]`, toForm('PastTense'), '说过去的事，动词用过去式。', longAgo],
  [
    `(yesterday|night|week|weekend|month|year|summer|winter|ago|#WeekDay) ${who} [#Infinitive]`,
    toForm('PastTense'),
    '说过去的事，动词用过去式。',
    longAgo,
  ],
  [`^(he|she|it) ${often} [#Infinitive]`, toForm('PresentTense'), '主语是 he、she、it 时，动词加 -s。'],
  ['(because|but) (he|she|it) [#Infinitive]', toForm('PresentTense'), '主语是 he、she、it 时，动词加 -s。'],
  [
    `(because|but) (my|your|his|her|our|their) ${person} [(#Infinitive|like)] (it|to)`,
    toForm('PresentTense'),
    '主语是一个人时，动词加 -s。',
  ],
  [
    `^(everyone|everybody|someone) ${often} [#Infinitive]`,
    toForm('PresentTense'),
    'everyone、someone 是单数，动词加 -s。',
  ],
  [
    `^(my|your|his|her|our|their) ${person} ${often} [#Infinitive]`,
    toForm('PresentTense'),
    '主语是一个人时，动词加 -s。',
  ],
  ['(do|does|did) not [(#PastTense|#PresentTense)]', toForm('Infinitive'), 'do、does、did 后面用动词原形。'],
  [`^(did|does|do) ${who} [#PastTense]`, toForm('Infinitive'), 'do、does、did 后面用动词原形。'],
  [
    '^#Pronoun (can|could|will|would|must|should) [(#Gerund|#PresentTense)]',
    toForm('Infinitive'),
    '情态动词后面用动词原形。',
  ],
  [
    '(enjoy|enjoys|enjoyed|finish|finished|avoid|practice|practise|mind) [to #Infinitive]',
    (match) => void match.replaceWith(conjugate(match.match('#Infinitive').text('normal'), 'Gerund')),
    '这个动词后面用 -ing 形式。',
  ],
  [
    `${who} (want|wants|wanted|hope|hoped|need|needed|decided) [(go|eat|buy|see|learn|visit|drink|stay|find|make|get|become|travel|study)]`,
    (match) => void match.insertBefore('to'),
    '两个动词之间要加 to。',
  ],
  [
    '(two|three|four|five|six|seven|eight|nine|ten|several) [#Singular] (#Preposition|#Conjunction|#Adverb|#Verb)?$',
    toPlural,
    '两个以上，名词用复数。',
  ],
  [
    '(two|three|four|five|six|seven|eight|nine|ten|several) [#Singular] (in|on|at|and|for|with|from)',
    toPlural,
    '两个以上，名词用复数。',
  ],
  ['one of (my|your|his|her|our|their) [#Singular] #Verb', toPlural, 'one of 后面用复数名词。'],
  [
    '(many|a lot of|lots of) [(friend|book|car|question|student|place|photo|game|movie|country|animal|problem|shop|thing|person|child)]',
    toPlural,
    '两个以上，名词用复数。',
  ],
  [
    'every [#Plural]',
    (match) => void match.replaceWith(as(match.text('normal'), 'Noun').nouns().toSingular().text()),
    'every 后面用单数。',
  ],
  [
    '^(my|your|his|her|our|their|the|these|those) #Adjective? #Plural [is]',
    (match) => void match.replaceWith('are'),
    '主语是复数时用 are。',
  ],
  [
    '^there [(is|was)] (many|two|three|four|five|several|some) #Plural',
    (match) => void match.replaceWith(match.text('normal') === 'is' ? 'are' : 'were'),
    '后面是复数时用 there are。',
  ],
  [
    '(am|is|was|be|become|became) [#Actor]$',
    (match) => void match.insertBefore(a(match.text('normal'))),
    '说职业时，前面要加 a 或 an。',
  ],
]

/** The words that differ, with the one before them and the one after them. */
function difference(wrong: string, right: string): { wrong: string; right: string } {
  const [old, fresh] = [wrong, right].map((text) => text.replace(/[.,!?]/g, '').split(' ')) as [string[], string[]]
  let start = 0
  while (start < old.length && old[start] === fresh[start]) start++
  let end = 0
  while (end < Math.min(old.length, fresh.length) - start && old.at(-1 - end) === fresh.at(-1 - end)) end++
  const part = (words: string[]) => words.slice(Math.max(0, start - 1), words.length - Math.max(0, end - 1)).join(' ')
  return { wrong: part(old), right: part(fresh) }
}

/** In the answer to "What did you do?", these stand in the past; "I live in Beijing" needn't. */
const action =
  /^(?:I|we|they|he|she) (?:go|take|eat|see|buy|visit|meet|stay|come|lose|miss|wait|ask|call|find|walk|fly|drive)\b/i

/** Sentence by sentence, since a rule often starts at the first word. */
function correctSentence(sentence: string, isAboutPast: boolean): Correction {
  let text = sentence
  const changes: Change[] = []
  const accept = (next: string, reason: string) => {
    if (next !== text) changes.push({ ...difference(text, next), reason })
    text = next
  }
  for (const [wrong, right, reason] of phrases) accept(text.replace(wrong, right as string), reason)
  for (const [pattern, mend, reason, condition] of patterns) {
    if (condition && !condition.test(text) && !(isAboutPast && action.test(text))) continue
    const view = nlp(text)
    const match = view.match(pattern, 0).eq(0) as View
    if (!match.found) continue
    mend(match)
    accept(view.text(), reason)
  }
  return { text: text.replace(/^[a-z]/, (letter) => letter.toUpperCase()), changes }
}

export function correct(text: string, isAboutPast = false): Correction {
  const sentences = text.match(/[^.!?]+[.!?]*\s*/g) ?? []
  const corrections = sentences.map((sentence) => correctSentence(sentence, isAboutPast))
  return { text: corrections.map((one) => one.text).join(''), changes: corrections.flatMap((one) => one.changes) }
}
