/** The forms of a verb: "go", "goes", "went", "gone", "going". */
export interface VerbForms {
  readonly base: string
  readonly third: string
  readonly past: string
  readonly done: string
  readonly doing: string
}

/** Base, past and participle, of which the last two are one word in most. */
const irregular = `
  awake awoke awoken, bear bore born, beat beat beaten, become became become, begin began begun, bend bent, bet bet,
  bind bound, bite bit bitten, bleed bled, blow blew blown, break broke broken, breed bred, bring brought, build built,
  burst burst, buy bought, cast cast, catch caught, choose chose chosen, cling clung, come came come, cost cost, creep crept,
  cut cut, deal dealt, dig dug, do did done, draw drew drawn, drink drank drunk, drive drove driven, eat ate eaten,
  fall fell fallen, feed fed, feel felt, fight fought, find found, flee fled, fly flew flown, forbid forbade forbidden,
  forget forgot forgotten, forgive forgave forgiven, freeze froze frozen, get got, give gave given, go went gone,
  grind ground, grow grew grown, hang hung, have had, hear heard, hide hid hidden, hit hit, hold held, hurt hurt, keep kept,
  kneel knelt, know knew known, lay laid, lead led, leave left, lend lent, let let, lie lay lain, light lit, lose lost,
  make made, mean meant, meet met, overcome overcame overcome, pay paid, put put, quit quit, read read, rebuild rebuilt,
  ride rode ridden, ring rang rung, rise rose risen, run ran run, say said, see saw seen, seek sought, sell sold, send sent,
  set set, shake shook shaken, shine shone, shoot shot, show showed shown, shrink shrank shrunk, shut shut, sing sang sung,
  sink sank sunk, sit sat, sleep slept, slide slid, speak spoke spoken, speed sped, spend spent, spin spun, split split,
  spread spread, spring sprang sprung, stand stood, steal stole stolen, stick stuck, sting stung, strike struck,
  swear swore sworn, sweep swept, swim swam swum, swing swung, take took taken, teach taught, tear tore torn, tell told,
  think thought, throw threw thrown, understand understood, undo undid undone, upset upset, wake woke woken, wear wore worn,
  weave wove woven, weep wept, win won, wind wound, withdraw withdrew withdrawn, write wrote written`
const pastForms = new Map(
  irregular.split(',').map((forms) => {
    // An entry of two words has one form for both: "bend bent" gives "bent" twice. Without the
    // trim, the space behind each comma would make the base an empty string.
    const [base = '', past = '', done = past] = forms.trim().split(/\s+/)
    return [base, [past, done] as const]
  }),
)
export const irregularVerbs = [...pastForms.keys()]

/** Longer verbs that are stressed at their end, or double it in British English. */
const doubling =
  /^(?:admit|commit|control|permit|prefer|refer|regret|occur|begin|forget|travel|cancel|quarrel|submit|transfer|equip|kidnap|omit|rebel|signal|level|label|upset|overlap|unplug|outrun|rerun)$/
/**
 * "stop" doubles its last letter, since one vowel stands between consonants. "qu" counts as a
 * consonant, so "quit" doubles, too, and a final w, x or y stays single, as in "fixed". "visit"
 * has two vowels and isn't listed, so it doesn't double. Irregular verbs like "begin" are in the
 * list for the sake of "beginning".
 */
const isShort = (verb: string) => /^(?:[^aeiou]*|[^aeiou]*qu)[aeiou][^aeiouwxy]$/.test(verb) || doubling.test(verb)

/**
 * "panic" gets a k, as in "panicked", before doubling is considered.
 */
const withEnding = (verb: string, ending: 'ed' | 'ing') =>
  /ic$/.test(verb) ? `${verb}k${ending}` : `${verb}${isShort(verb) ? verb.slice(-1) : ''}${ending}`

function inPast(verb: string): string {
  if (/e$/.test(verb)) return `${verb}d`
  // Only a y behind a consonant changes: "try" gives "tried", but "play" gives "played".
  return /[^aeiou]y$/.test(verb) ? `${verb.slice(0, -1)}ied` : withEnding(verb, 'ed')
}

function inProgress(verb: string): string {
  // "make" loses its e, but "see", "dye" and "be" keep it, and so does "singe", which would
  // otherwise become "singing".
  if (/[^i]e$/.test(verb) && !/(?:ee|oe|ye|^(?:sw?|t|d)inge|^be)$/.test(verb)) return `${verb.slice(0, -1)}ing`
  // Verbs that keep their e also end up here: "lie" gives "lying", "see" gives "seeing".
  return /ie$/.test(verb) ? `${verb.slice(0, -2)}ying` : withEnding(verb, 'ing')
}

function withS(verb: string): string {
  if (verb === 'have') return 'has'
  // An o behind a consonant counts as a hiss does: "go" gives "goes", like "watch" and "watches".
  if (/(?:s|x|z|ch|sh|[^aeiou]o)$/.test(verb)) return `${verb}es`
  return /[^aeiou]y$/.test(verb) ? `${verb.slice(0, -1)}ies` : `${verb}s`
}

/** Of any verb but "be". */
export function formsOf(base: string): VerbForms {
  // The list is looked up by the exact base in small letters; any other spelling falls through to
  // the rules for regular verbs.
  const [past, done] = pastForms.get(base) ?? [inPast(base), inPast(base)]
  // Irregular verbs get these two by rule as well, "goes" and "going", with "has" as the one
  // exception in withS.
  return { base, third: withS(base), past, done, doing: inProgress(base) }
}
