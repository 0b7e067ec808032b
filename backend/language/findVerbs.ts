import type { Word } from './tagger'
import { formsOf } from './verbs'

/** What can be said for sure of the verbs in a sentence. */
export type VerbUse =
  | 'present'
  | 'past'
  | 'future'
  | 'goingTo'
  | 'presentProgressive'
  | 'pastProgressive'
  | 'futureProgressive'
  | 'futurePerfect'
  | 'presentPerfect'
  | 'presentPerfectProgressive'
  | 'pastPerfect'
  | 'pastPerfectProgressive'
  | 'passive'
  | 'usedTo'
  | 'can'
  | 'could'
  | 'should'
  | 'must'
  | 'may'
  | 'might'
  | 'modalPerfect'
  | 'unreal'
  | 'imperative'

export interface FoundVerb {
  /** As they stand, without what stands between them: "Does … live". */
  readonly words: string
  readonly use: VerbUse
}

/**
 * "'s" is missing here, as it can be "is", "has" or a possessive: of "He's gone" nothing is said.
 */
const be = /^(?:am|is|are|was|were|'m|'re)$/
const inPast = /^(?:was|were|had|did)$/
/**
 * Keys are words as the tagger splits them: "ca" is what "n't" leaves of "can't". "Would" has no
 * entry, so "would come" alone gives no finding.
 */
const modals: Readonly<Record<string, VerbUse>> = {
  can: 'can',
  ca: 'can',
  could: 'could',
  should: 'should',
  must: 'must',
  may: 'may',
  might: 'might',
}
const subjects = /^(?:i|you|he|she|it|we|they|who)$/
/** Never the object of the word before. */
const nominative = /^(?:i|he|she|we|they|who)$/
const between =
  /^(?:not|n't|never|always|often|usually|sometimes|already|just|ever|also|still|only|really|probably|even|almost|now|soon|slowly|quickly|suddenly|finally|once|both|all)$/
/** Who acts; what "is working" or "is teaching" may be something else: "My job is teaching children." */
const isDeed =
  /^(?:hobby|hobbies|job|work|dream|plan|goal|aim|idea|problem|task|part|thing|trick|secret|way|answer|solution|step|mistake|best|worst|first|last|habit|rule|fun|pleasure|favourite|favorite|activity|sport|exercise|duty|difficulty|challenge|it|this|that|what|one|bit|\w+(?:ing|tion|ness|ity|ment))$/
/** Participles that tell more often how something is than what was done to it. */
const actions = new Set(
  `built written made invented painted killed stolen sold sent taken given told found eaten thrown caught brought bought taught
  asked called chosen cut destroyed discovered printed published repaired cleaned carried changed delivered opened paid
  played produced pulled pushed put read recorded replaced seen shown spoken spent translated used visited washed watched
  worn cooked grown planted attacked arrested invited elected followed helped hit hurt kept named offered ordered picked
  measured moved rebuilt removed rescued saved`.split(/\s+/),
)
/** "If I had a car", "I wish I were there", "it's time we left": the past form speaks of no past. */
const isUnreal =
  /\b(?:if|wish|wished|wishes|suppose|as though|unless|rather|sooner)\b|(?:'s|\bis) (?:(?:about|high) )?time\b|^(?:were|had) (?:i|you|he|she|it|we|they)\b(?!.*\?)/
const starts =
  /^(?:and|but|or|so|because|when|while|if|that|who|which|what|where|why|how|then|as|before|after|until|since|although|though|than)$/

/**
 * True for a simple past too where both forms are the same, as in "played", and for the base form
 * of "cut". So it proves a participle only together with the helper before it.
 */
const isDone = ({ kind, normal, base }: Word) => kind === 'VERB' && formsOf(base).done === normal
const isDoing = ({ kind, normal, base }: Word) =>
  (kind === 'VERB' || normal === 'being') && formsOf(base).doing === normal
const isBase = ({ kind, normal, base }: Word) => (kind === 'VERB' || /^(?:be|have|do)$/.test(normal)) && normal === base

/**
 * Serves one sentence and one call of read(), as found only grows. Places are indexes into words;
 * outside of them #word gives undefined and #normal an empty string, which the tests for the start
 * and the end of a sentence rely on.
 */
class Reader {
  readonly found: FoundVerb[] = []
  readonly #isQuestion: boolean
  readonly #isUnreal: boolean

  constructor(private readonly words: readonly Word[]) {
    this.#isQuestion = words.some(({ text }) => text === '?')
    this.#isUnreal = isUnreal.test(words.map(({ normal }) => normal).join(' '))
  }

  read(): readonly FoundVerb[] {
    if (this.#readUnreal()) return this.found
    // Each round moves on by at least one word, whatever a method returns, so the loop ends.
    for (let at = 0; at < this.words.length; ) at = Math.max(at + 1, this.#readAt(at))
    return this.found
  }

  /** "If I had known, I would have come." Whatever else it says, the times of its verbs aren't what they seem. */
  #readUnreal(): boolean {
    const text = this.words.map(({ normal }) => normal).join(' ')
    // In "if i had known , i would have come" this finds "had known" and "would have come". With
    // the clauses the other way round it finds nothing; then #readHave passes over both verbs in
    // silence, as the sentence is still unreal.
    const [, had, would] =
      /\bif (?:\w+ ){1,4}?(had (?:n't |not )?(?:\w+ly )?(?:\w+))\b.*\b((?:would|could|might) (?:n't |not )?have \w+)/.exec(
        text,
      ) ?? []
    if (!had || !would || !this.words.some((word) => isDone(word))) return false
    const plain = (words: string) => words.replace(" n't", "n't")
    this.found.push({ words: plain(had), use: 'unreal' }, { words: plain(would), use: 'unreal' })
    return true
  }

  #word = (at: number) => this.words[at]
  #normal = (at: number) => this.words[at]?.normal ?? ''

  /** The verb that belongs to this helper; in a question, the subject stands between them. */
  #next(helper: number): number {
    let at = helper + 1
    const skip = () => {
      while (this.#isBetween(at)) at++
    }
    skip()
    // Outside a question only a nominative can be a subject behind its helper. Without this, "the"
    // in "He has the book" would count as the start of a subject.
    if (!this.#isQuestion && !nominative.test(this.#normal(at))) return at // "Only then did I see"
    if (subjects.test(this.#normal(at)) || /^(?:people|children|there)$/.test(this.#normal(at))) at++
    else if (/^(?:the|a|an|this|that|these|those|my|your|his|her|our|their|all)$/.test(this.#normal(at))) {
      // In "Where did the old man go?" the helper is at 1, "the" at 2; "old" and "man" are passed
      // over, and "go" at 5 is the verb.
      at++
      while (/^(?:ADJ|NOUN|PROPN|NUM)$/.test(this.#word(at)?.kind ?? '')) at++
    } else if (this.#word(at)?.kind === 'PROPN') at++
    skip()
    return at
  }

  /**
   * False outside the sentence, which is what stops the loops that walk over such words in either
   * direction.
   */
  #isBetween = (at: number) => between.test(this.#normal(at)) || this.#word(at)?.kind === 'ADV'

  /** Takes these words, and goes on after the last one. */
  #take(use: VerbUse, ...places: readonly number[]): number {
    // Places must rise. A "not" or "n't" right after the previous place is shown, and whatever
    // else was skipped becomes "…": "did", "n't", "see" give "didn't see", while "have", "you",
    // "been" give "have … been".
    const parts = places.map((place, index) => {
      const between = index > 0 ? this.words.slice((places[index - 1] ?? place) + 1, place) : []
      const [not, ...others] = /^n(?:o|')t$/.test(between[0]?.normal ?? '') ? between : [undefined, ...between]
      const subject = this.#normal(place).startsWith("'") ? (this.#word(place - 1)?.text ?? '') : ''
      const negation = not && (not.normal === 'not' ? ' not' : not.text)
      return `${negation ?? ''}${others.length > 0 ? ' …' : ''} ${subject}${this.#word(place)?.text}`
    })
    this.found.push({
      words: parts
        .join('')
        .trim()
        .replace(/\bcan not\b/, 'cannot'),
      use,
    })
    // The skipped words lie behind this place too, so the subject of a question isn't read a
    // second time.
    return (places.at(-1) ?? 0) + 1
  }

  #readAt(at: number): number {
    const word = this.#word(at) as Word
    const { normal } = word
    if (word.kind === 'PART' || this.#normal(at - 1) === 'to') return at + 1 // an infinitive has no tense
    // Helpers come before the general case at the end, which would take those tagged as verbs for
    // main verbs.
    if (be.test(normal)) return this.#readBe(at)
    if (/^(?:have|has|had|'ve)$/.test(normal) && word.kind !== 'NOUN') return this.#readHave(at)
    if (/^(?:do|does|did)$/.test(normal)) return this.#readDo(at)
    if (/^(?:will|'ll|wo)$/.test(normal) && word.kind === 'AUX') return this.#readWill(at)
    const isModal = word.kind === 'AUX' || (at === 0 && this.#isQuestion) // "May I come in?" isn't about a month
    const modal = isModal ? modals[normal] : undefined
    if (modal) return this.#readModal(at, modal)
    // Passes four words at once. Otherwise "have come" in "needn't have come" would be read as a
    // perfect of its own.
    if (/^(?:need|dare)$/.test(normal) && /^(?:n't|i|we)$/.test(this.#normal(at + 1))) return at + 4 // "needn't have come"
    if (normal === 'used' && this.#normal(at + 1) === 'not') return at + 4
    return word.kind === 'VERB' && normal !== 'last' ? this.#readVerb(at) : at + 1
  }

  #readBe(at: number): number {
    const isPast = inPast.test(this.#normal(at))
    const next = this.#next(at)
    const verb = this.#word(next)
    if (!verb) return at + 1
    // Only a present form of be with a verb as its goal counts: "was going to eat" and "is going
    // to school" give nothing.
    if (verb.normal === 'going' && this.#normal(next + 1) === 'to') {
      const goal = this.#word(next + 2)
      return goal && isBase(goal) && !isPast ? this.#take('goingTo', at, next, next + 1, next + 2) : next + 2
    }
    const isIng = /ing$/.test(verb.normal) && !/thing$/.test(verb.normal)
    if (isIng && !isDoing(verb)) return next + 1
    if (isIng) {
      // "Is being built" has no use in the list above. At the end of the sentence the ing form
      // itself is tested, which is no participle.
      if (isDone(this.#word(next + 1) ?? verb)) return next + 2
      const isActing =
        next > at + 1 ? this.#isQuestion : nominative.test(this.#subject(at)) || this.#normal(at - 1) === 'you'
      const isWeather = /^(?:rain|snow|gett)ing$/.test(verb.normal) && this.#subject(at) === 'it'
      // "My hobby is reading" fails here: "hobby" is no nominative, and isDeed knows it as
      // something that reading can be. "The dog is barking" passes, as a dog is not on that list.
      // "It" is on it, so only the weather saves "it is raining".
      const isSure =
        verb.normal !== 'missing' && // which is how something is
        !(isPast && this.#isUnreal) &&
        (isActing || isWeather || (!isDeed.test(this.#subject(at)) && this.#hasSubject(at)))
      return isSure ? this.#take(isPast ? 'pastProgressive' : 'presentProgressive', at, next) : next + 1
    }
    // A participle that isn't surely a passive is still passed over, or #readVerb could take it
    // for a past.
    if (isDone(verb))
      return actions.has(verb.normal) && this.#hasSubject(at) && this.#isDoneBy(next)
        ? this.#take('passive', at, next)
        : next + 1
    if (verb.kind === 'VERB' || /^(?:to|about|supposed)$/.test(verb.normal)) return next
    if (isPast && this.#isUnreal) return at + 1
    return this.#take(isPast ? 'past' : 'present', at)
  }

  /** "Closed" and "broken" tell how something is, unless somebody did it, or it was then. */
  #isDoneBy(verb: number): boolean {
    return !/^(?:to|up|down)$/.test(this.#normal(verb + 1))
  }

  #subject(helper: number): string {
    let at = helper - 1
    while (this.#isBetween(at)) at--
    return this.#normal(at)
  }

  /**
   * Unlike #subject, this looks only at the word right before the helper, so an adverb between
   * them or a question makes it false.
   */
  #hasSubject(helper: number): boolean {
    const { kind } = this.#word(helper - 1) ?? {}
    return kind === 'NOUN' || kind === 'PROPN' || subjects.test(this.#normal(helper - 1))
  }

  #readHave(at: number): number {
    const isPast = inPast.test(this.#normal(at))
    const next = this.#next(at)
    const verb = this.#word(next)
    if (!verb) return at + 1
    // Here "have" belongs to a modal, and "would have come" is no present perfect.
    if (/^(?:would|'d|could|should|might|must|may|will|'ll)$/.test(this.#subject(at))) return next + 1
    if (isPast && this.#isUnreal) return next + 1 // "I wish I had known"
    if (verb.normal === 'been') {
      const after = this.#word(next + 1)
      if (after && isDoing(after))
        return this.#take(isPast ? 'pastPerfectProgressive' : 'presentPerfectProgressive', at, next, next + 1)
      if (/ing$/.test(after?.normal ?? '')) return next + 2 // "been boring" or "been cooking"
      // A passive in the perfect counts as a perfect, with its participle: "have been killed".
      const whole = after && isDone(after) ? [at, next, next + 1] : [at, next]
      return this.#take(isPast ? 'pastPerfect' : 'presentPerfect', ...whole)
    }
    // "Have got", "had better" and "have to" speak of no perfect.
    if (verb.normal === 'got' || verb.normal === 'better' || verb.normal === 'to') return next + 1
    if (isDone(verb) || verb.normal === 'had' || verb.normal === 'done') {
      // "I have fried eggs for breakfast."
      const isDescribed = this.#word(next + 1)?.kind === 'NOUN' && !this.#isQuestion && verb.normal.endsWith('ed')
      return isDescribed ? next + 1 : this.#take(isPast ? 'pastPerfect' : 'presentPerfect', at, next)
    }
    // Have is the main verb when its object follows at once, and then it is read like any plain
    // verb.
    const isOwn = /^(?:DET|NUM|NOUN|ADJ)$/.test(this.#word(at + 1)?.kind ?? '') // "have never apologised" isn't "have a car"
    return isOwn && this.#normal(at) !== "'ve" ? this.#readVerb(at) : at + 1
  }

  #readDo(at: number): number {
    const next = this.#next(at)
    const verb = this.#word(next)
    const isHelper = next > at + 1 || verb?.kind === 'VERB'
    if (!isHelper) return this.#readVerb(at)
    if (!verb || !(isBase(verb) || verb.kind === 'VERB') || verb.normal !== formsOf(verb.base).base) return at + 1
    const subject = this.#subject(at)
    // Comes before the tenses, since "Don't go" would otherwise be a present. The empty choice in
    // the pattern is the start of the sentence.
    const isCommand =
      this.#normal(at) === 'do' && !this.#isQuestion && /^(?:|please|["“,;:.!]|and|so|but)$/.test(subject)
    if (isCommand) return this.#take('imperative', at, next)
    if (inPast.test(this.#normal(at)) && this.#isUnreal) return next + 1
    return this.#take(inPast.test(this.#normal(at)) ? 'past' : 'present', at, next)
  }

  #readWill(at: number): number {
    const next = this.#next(at)
    const verb = this.#word(next)
    if (!verb || !isBase(verb)) return at + 1
    if (this.#isQuestion && this.#normal(at + 1) === 'you') return next + 1 // which often asks for something
    const after = this.#word(next + 1)
    if (verb.normal === 'be' && after && isDoing(after)) return this.#take('futureProgressive', at, next, next + 1)
    // "Will have been working" has no use in the list, so all of it is passed over in silence.
    if (verb.normal === 'have' && after?.normal === 'been') return next + 3
    if (verb.normal === 'have' && after && isDone(after)) return this.#take('futurePerfect', at, next, next + 1)
    if (verb.normal === 'have' && /ed$/.test(after?.normal ?? '')) return next + 2
    return this.#take('future', at, next)
  }

  #readModal(at: number, modal: VerbUse): number {
    const next = this.#next(at)
    const verb = this.#word(next)
    if (!verb || !isBase(verb)) return at + 1
    const after = this.#next(next)
    const isPerfect = verb.normal === 'have' && (this.#normal(after) === 'been' || isDone(this.#word(after) ?? verb))
    // "Can't have seen" gives no finding, but its words are passed over so that they aren't judged
    // one by one.
    if (isPerfect) return modal === 'can' ? after + 1 : this.#take('modalPerfect', at, next, after)
    return this.#take(modal, at, next)
  }

  /** A verb without a helper. Many forms are several at once, or a noun: then the subject has to stand right before it. */
  #readVerb(at: number): number {
    const { normal, base } = this.#word(at) as Word
    const { third, past, done } = formsOf(base)
    let before = at - 1
    while (this.#isBetween(before)) before--
    const subject = this.#normal(before)
    const isClear = nominative.test(subject) || (/^(?:it|you)$/.test(subject) && this.#isStart(before))
    const isNoun = /^(?:NOUN|PROPN)$/.test(this.#word(before)?.kind ?? '') && this.#isOnlyVerb(at)
    if (normal === 'used' && this.#normal(at + 1) === 'to') {
      const verb = this.#word(at + 2)
      return (isClear || isNoun || subject === 'there') && verb && isBase(verb)
        ? this.#take('usedTo', at, at + 1, at + 2)
        : at + 2
    }
    if (normal === third && normal !== base && (isClear || isNoun || /^(?:who|that|which)$/.test(subject)))
      return this.#take('present', at)
    // "Cut" and "read" look the same in present and past. After "he" or "she" a present would end
    // in s, so "She read the letter" is past; after "I" it stays open.
    if (past === base)
      return /^(?:he|she)$/.test(subject) && normal === base && !this.#isUnreal ? this.#take('past', at) : at + 1
    const isRest = normal === 'left' && before === at - 1 && (this.#word(at + 1)?.kind ?? 'PUNCT') === 'PUNCT'
    if (isRest && !isClear) return at + 1 // "I have two days left."
    // "Went" can't be a participle and needs no proof. "Called" can, so it needs a clear subject:
    // in "The man called Tom left early", "called" and "left" each rule the other out.
    if (normal === past)
      return (past !== done || isClear || isNoun) && !this.#isUnreal ? this.#take('past', at) : at + 1
    if (normal !== base || this.#isWish(at)) return at + 1
    // Nouns aren't accepted as the subject of a base form, so "Children play" gives nothing.
    if (/^(?:i|we|they)$/.test(subject) || (subject === 'you' && this.#isStart(before)))
      return this.#take('present', at)
    const isFirst = at === 0 || (at === 1 && /^["“]|please$/i.test(this.#normal(0)))
    return isFirst && !this.#isQuestion && this.#isCommand(at) ? this.#take('imperative', at) : at + 1
  }

  /** "I suggest that we go" */
  #isWish = (at: number) =>
    this.words.slice(0, at).some(({ base }) => /^(?:suggest|insist|demand|recommend|propose)$/.test(base))

  /** "Turn left", "open the door", but not "thank you" nor "see you". */
  #isCommand(at: number): boolean {
    // The next word has to prove the command; a lone "Run!" gives nothing.
    const { kind = 'PUNCT', normal = '' } = this.#word(at + 1) ?? {}
    const isPolite = /^(?:thank|see|love|long|hope|suppose|bless|damn)$/.test(this.#normal(at))
    return (
      !isPolite &&
      (kind === 'DET' ||
        /^(?:it|me|him|them|us|my|your|his|her|their|up|down|out|off|on|left|right|to|at)$/.test(normal))
    )
  }

  /**
   * In "The people who love you know it", "you" follows "love" and so isn't taken for the subject
   * of "know".
   */
  #isStart(subject: number): boolean {
    const before = this.#word(subject - 1)
    return !before || before.kind === 'PUNCT' || starts.test(before.normal)
  }

  /** No other verb stands in its part of the sentence: "The man called Tom left" has two. */
  #isOnlyVerb(at: number): boolean {
    const isEnd = (place: number) => {
      const word = this.#word(place)
      return !word || word.kind === 'PUNCT' || starts.test(word.normal)
    }
    // Infinitives and ing forms are no rivals: "wants" is the only verb of "The boy wants to go
    // home".
    const isVerb = (place: number) =>
      /^(?:VERB|AUX)$/.test(this.#word(place)?.kind ?? '') &&
      this.#normal(place - 1) !== 'to' &&
      !this.#normal(place).endsWith('ing')
    for (let place = at - 1; !isEnd(place); place--) if (isVerb(place) || this.#normal(place) === 'with') return false // "with your eyes closed"
    for (let place = at + 1; !isEnd(place); place++) if (isVerb(place)) return false
    return true
  }
}

/** The verbs of a sentence of which we know how they are used. One that may be several things is left out. */
export const findVerbs = (words: readonly Word[]): readonly FoundVerb[] => new Reader(words).read()
