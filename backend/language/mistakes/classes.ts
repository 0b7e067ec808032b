import { formsOf, irregularVerbs, type VerbForms } from '../verbs'

/** What the rules are made of: words of a kind, joined as alternatives. */

const either = (words: string) => words.trim().split(/\s+/).join('|')

export const others = 'i|you|we|they'
export const third = 'he|she|it'
export const anyone = `${others}|${third}`
export const whose = 'my|your|his|her|our|their'

/** Verbs of everyday life whose past differs from their base. After "he" or "to", none of them can be anything else. */
const verbs =
  `go come see eat drink buy sell have take give make get know think say tell speak talk ask answer like love want
  need live work study learn teach play watch listen look read write sing dance draw swim run walk ride drive fly sit stand
  sleep wake feel wear bring send find keep lose win meet visit help call wait stay leave arrive start begin finish stop open
  close cook clean wash travel enjoy hope believe understand remember forget agree become grow break fall pay spend use try
  show turn move rain snow seem happen mean join practise practice share smile laugh cry worry carry marry miss plan prefer
  decide choose change add hate smell taste sound enter depend admire respect appreciate improve relax earn`
    .trim()
    .split(/\s+/)
    .map(formsOf)

const isOneForm = ({ base, past }: VerbForms) => base === past
const byForm = new Map<string, VerbForms>()
for (const forms of [...irregularVerbs.map(formsOf), ...verbs])
  for (const form of Object.values(forms) as string[]) if (!byForm.has(form)) byForm.set(form, forms)

/** A verb in another form, whatever form it has. */
export const inForm = (verb: string, form: keyof VerbForms): string =>
  (byForm.get(verb.toLowerCase()) ?? formsOf(verb.toLowerCase()))[form]

const listed = (form: keyof VerbForms) =>
  verbs
    .filter((verb) => !isOneForm(verb))
    .map((verb) => verb[form])
    .join('|')
export const base = listed('base')
export const thirds = listed('third')
export const doing = listed('doing')
export const allPasts = listed('past').replace(/\b(?:found|left|felt|saw|fell|rode)\b\|?/g, '')

/** Never nouns, so that they show a second verb: "I want go". */
export const onlyVerbs =
  either(`go come see eat buy sell have take give get know tell speak ask learn teach listen bring send
  become understand remember forget agree enjoy join choose meet write make find keep lose sing arrive carry improve practise relax earn`)
const irregularOnly = irregularVerbs.map(formsOf).filter((verb) => !isOneForm(verb))
/** "Went", "took", "bought", but not "saw", "felt" or "left", which are words of their own. */
export const pasts = irregularOnly
  .map(({ past }) => past)
  .filter(
    (past) =>
      !/^(?:saw|felt|left|found|fell|ground|wound|bound|lay|lit|bore|led|shot|wove|spun|stuck|hung|fed|fled|bit|rose|dealt)$/.test(
        past,
      ),
  )
  .join('|')
/** Those that can't follow "have": it has "gone", "taken". */
export const onlyPasts = irregularOnly
  .filter(({ past, done }) => past !== done && past !== 'lay' && past !== 'bore')
  .map(({ past }) => past)
  .join('|')
/** "Goed", "buyed": made as if they were regular. Others are words, too: "leaved", "grounded". */
export const wrongPasts = new Map(
  irregularOnly
    .filter(
      ({ base }) =>
        !/^(?:leave|lie|lay|hang|wind|grind|bind|shine|light|weave|spring|ring|bear|find|found|wake|fell|fall|bet|bleed|show|see|speed|wet|swell|lead|read|deal|mean|dig|stick|cling|fling|sing|win)$/.test(
          base,
        ),
    )
    .flatMap(({ base, past }) => {
      const regular = /e$/.test(base) ? `${base}d` : `${base}ed`
      const doubled = `${base}${base.slice(-1)}ed`
      return [[regular, past], ...(/[aeiou][bdgmnpt]$/.test(base) ? [[doubled, past]] : [])] as [string, string][]
    })
    .filter(([wrong]) => wrong !== 'seed'),
)

export const number = either('two three four five six seven eight nine ten')
export const adverb = either('always usually often sometimes never also really still only')
export const time = either('minutes hours days weeks months years')
const weekday = either('monday tuesday wednesday thursday friday saturday sunday')
export const weekdays = weekday
export const months = either('january february march april may june july august september october november december')
export const pastTime = `yesterday(?: (?:morning|afternoon|evening))?|last (?:night|week|month|year|summer|winter|spring|autumn|weekend|${weekday})|(?:\\d+|${number}|an?|some|a few|many|several) (?:minute|hour|day|week|month|year)s? ago`

/** People whom everybody has. Some are two words: "my father figure" is no father. */
export const relative =
  either(`mother father mom mum dad sister brother son daughter wife husband grandmother grandfather grandma
  grandpa aunt uncle cousin roommate classmate deskmate colleague neighbour neighbor friend teacher boss boyfriend girlfriend`)
export const relatives =
  either(`parents friends brothers sisters children students classmates colleagues teachers grandparents
  cousins neighbours neighbors roommates sons daughters`)
export const job =
  either(`teacher doctor nurse student engineer lawyer driver farmer singer dancer writer actor waiter waitress
  policeman policewoman scientist programmer accountant dentist journalist businessman translator`)

/** Things that one can count, each with its plural. */
const things = new Map(
  `friend book car cat dog apple egg pen room student teacher brother sister question picture photo movie film song shop bag
  box=boxes bus=buses city=cities country=countries family=families story=stories party=parties baby=babies dish=dishes
  watch=watches class=classes child=children man=men woman=women person=people tooth=teeth shoe hat chair table
  computer phone animal bird tree flower boy girl game problem thing place house building bottle cup key letter ticket
  word sentence lesson mistake classmate colleague cousin son daughter banana orange tomato=tomatoes potato=potatoes language hobby=hobbies subject idea meeting day week month year hour minute`
    .trim()
    .split(/\s+/)
    .map((pair) => {
      const [one = '', many = `${one}s`] = pair.split('=')
      return [one, many]
    }),
)
export const thing = [...things.keys()].join('|')
export const manyThings = [...things.values()].join('|')
export const toPlural = (noun: string) => things.get(noun.toLowerCase()) ?? noun
export const toSingular = (noun: string) => [...things].find(([, many]) => many === noun.toLowerCase())?.[0] ?? noun

/**
 * Where a sentence or its next part begins, so that the subject is whole: in "The man who called you was tall", "you" is
 * none, nor is "she" in "Tom and she have time".
 */
const opening = `["“(]?(?:(?:and|but|so|because|then|yes|no|well|oh|hi|hello|also|maybe|now|today|tomorrow|sometimes|usually|every (?:day|week|month|year|morning|evening|weekend)|nowadays|these days|in china|in my opinion|i think|i know),? )*`
export const start = `(?<=^${opening}|[,;] (?:(?:and|but|so|because|then) )?|\\bbecause |\\w but )`
/** Where nothing follows that would make another word of the last one: "two dog" is wrong, "two dog owners" isn't. */
export const end = '(?=\\s*(?:[.,!?;:)"”]|$))'
export const after = `(?=\\s*(?:[.,!?;:)"”]|$)| (?:and|but|at|in|on|with|for|from|to|by|because|when|every|yesterday|today|tomorrow|this|together|alone|again|now|before|after|is|are|was|were|do|does|did|have|has|had|can|will|last|next)\\b)`
