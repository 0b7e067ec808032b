/*
 * Turns sounds in CMU notation, such as JH IH1 T ER0, into British and American IPA. A name is
 * split at spaces and hyphens, and the result for each part is kept for later calls. The sounds of
 * a part are first adjusted to its spelling and the accent, then the syllables that need a stress
 * mark are found, and only then does each sound become letters. The digit behind a vowel carries
 * its stress through all these steps, so it has to stay until the last one.
 */
import { britishExceptions, britishVowel } from './british.ts'
import { soundsAsWritten } from './sounds.ts'

/**
 * AS and OS get the same letters as AE and AO: the difference matters to the British vowels alone.
 */
const letters: Record<string, string> = Object.fromEntries(
  (
    'AA ɑː,AS æ,OS ɔː,AE æ,AH ʌ,AO ɔː,AW aʊ,AY aɪ,EH e,ER ɜːr,EY eɪ,IH ɪ,IY iː,OW oʊ,OY ɔɪ,UH ʊ,UW uː,B b,CH tʃ,D d,DH ð,F f,G ɡ,HH h,' +
    'JH dʒ,K k,L l,M m,N n,NG ŋ,P p,R r,S s,SH ʃ,T t,TH θ,V v,W w,Y j,Z z,ZH ʒ'
  )
    .split(',')
    .map((pair) => pair.split(' ')),
)
/**
 * For vowels with the digit 0. Those not listed keep their full letter, so IH0 is still ɪ.
 */
const weakLetters: Record<string, string> = { AH: 'ə', ER: 'ər', IY: 'i', UW: 'u' }

/** The consonants with which a syllable can begin. */
const onset =
  /^(.?|[PBTDKGFVSZ]|[BCDFGHJKLMNPRSTVWYZ]H?|HH|[PBKGFS] L|(?:[PBTDKGF]|TH|SH) R|[TDKGS] W|S [PTKMN]|S [PTK] R|S P L|S K W|(?:[PBKGFVMN]|HH) Y|S [PTK] Y)$/
const isVowel = (sound: string) => /\d/.test(sound)

/**
 * Each rule sees what the rules before it left, so their order matters. The word has to be in
 * lower case, as the spelling tests are.
 */
function adjustedSounds(word: string, sounds: string, isBritish: boolean) {
  let text = sounds
    .replace(/UW(?=\d R)/g, 'UH') // poor
    .replace(/AH0 (?=(N )?JH)/g, 'IH0 ') // language, orange
    .replace(/(?<=([CJSZ]H|Y) )AH0 W (?=AH0|EY)/g, 'UW0 ') // usual, graduate, but not away
    .replace(/ER0 (?=\w+\d)/g, 'AH0 R ') // around: the r begins the next syllable
    .replace(/(?<=A[YW]\d )R(?! \w+\d)/g, 'ER0') // fireworks
    .replace(/AH0 D$/, /[^r]ed$/.test(word) ? 'IH0 D' : '$&') // needed, wicked
    .replace(/JH AH0 (?=K EY)/, 'JH UW0 ') // education
    .replace(/IY2 (?=AH0)/g, 'IY0 ') // idiot
    .replace(/1(?=.*1)/g, '2') // Taiwanese: only the last one is the main stress
  // With the digit 2 the vowel stays a full ʌ; with 0 it would become ə.
  if (/^u[np](?!on$)/.test(word)) text = text.replace(/^[AI]H0/, 'AH2') // unhappy, upset
  if (/y$/.test(word)) text = text.replace(/IY2$/, 'IY0') // company
  if (/(ue|ew)$/.test(word)) text = text.replace(/UW0$/, 'UW2') // value
  if (/(?<!e|st)au|aw(?!a)/.test(word) && !text.includes('AO')) text = text.replace('AA', 'AO') // awful
  if (!isBritish) return text.split(' ')
  if (/i[sz]ation/.test(word)) text = text.replace(/[AI]H0 (?=Z EY1)/, 'AY0 ')
  if (/ile$/.test(word)) text = text.replace(/AH0 L$/, 'AY2 L') // fragile
  text = text
    .replace(/(EH|AO)[02] R IY0$/, 'AH0 R IY0') // necessary, territory
    .replace(/OW2 N IY0$/, 'AH0 N IY0') // ceremony
  const isNew = /[tdn](u|ew|eu)/.test(word)
  // "Tune" goes from T UW1 N to T Y UW1 N. Where a Y is already there, no second one is added.
  return text.split(' ').flatMap((sound, at, all) => {
    const before = all[at - 1] ?? ''
    return isNew && sound.startsWith('UW') && /^[TDN]$/.test(before) ? ['Y', sound] : [sound]
  })
}

function canBegin(consonants: string[], vowel: string) {
  const text = consonants.join(' ')
  return onset.test(text) || (/^[TD] Y$/.test(text) && vowel.startsWith('U')) // reduce, but not courtyard
}

/** Where a syllable begins, with its stress mark. It takes as many consonants as can begin a word. */
function stressMarks(sounds: string[]) {
  // By the index of the sound before which the mark goes. A word with a single vowel gets none.
  const marks = new Map<number, string>()
  const vowels = sounds.flatMap((sound, at) => (isVowel(sound) ? [at] : []))
  if (vowels.length < 2) return marks
  const stressOf = (vowel: number | undefined) => (vowel === undefined ? '' : sounds[vowel]?.slice(-1))
  const main = vowels.findIndex((vowel) => stressOf(vowel) === '1')
  for (const [number, vowel] of vowels.entries()) {
    const before = vowels[number - 1]
    let start = before === undefined ? 0 : before + 1
    // Gives consonants back to the syllable before until the rest can begin one: of B S T R, the B
    // is left behind and the mark goes before S.
    while (before !== undefined && start < vowel && !canBegin(sounds.slice(start, vowel), sounds[vowel] ?? '')) start++
    const stress = stressOf(vowel)
    // A second stress is marked only if another vowel lies between it and the main one, or if
    // there is no main one: 2 0 1 gets both marks, 2 1 only the main.
    if (stress === '1') marks.set(start, 'ˈ')
    else if (stress === '2' && (main < 0 || number < main - 1)) marks.set(start, 'ˌ')
  }
  return marks
}

function transcribe(word: string, americanSounds: string, isBritish: boolean) {
  const sounds = adjustedSounds(word, americanSounds, isBritish)
  const marks = stressMarks(sounds)
  const letterFor = (coded: string, at: number) => {
    const sound = coded.replace(/\d/, '')
    const isStressed = /[12]$/.test(coded)
    const next = sounds[at + 1] ?? ''
    // The British r is heard only before a vowel, so it also vanishes at the end of a word.
    if (!isVowel(coded)) return isBritish && sound === 'R' && !isVowel(next) ? '' : letters[sound]
    const letter = isStressed ? letters[sound] : (weakLetters[sound] ?? letters[sound])
    if (!isBritish) return letter
    return britishVowel({ sound, isStressed, next, afterNext: sounds[at + 2] ?? '', word }) ?? letter
  }
  return sounds.map((sound, at) => (marks.get(at) ?? '') + letterFor(sound, at)).join('')
}

/**
 * Unknown parts are kept as undefined, which is why the lookup asks has() first.
 */
const known = new Map<string, [british: string, american: string] | undefined>()

function pronouncePart(name: string): [british: string, american: string] | undefined {
  const sounds = soundsAsWritten(name)
  const word = name.toLowerCase()
  if (!sounds) return
  // An exception replaces the British side only, and doesn't help a word whose sounds are unknown.
  return [britishExceptions.get(word) ?? transcribe(word, sounds, true), transcribe(word, sounds, false)]
}

/** The British and the American pronunciation in IPA, without slashes; nothing when a part of the word is unknown. */
export function pronunciationsOf(name: string): [british: string, american: string] | undefined {
  const british: string[] = []
  const american: string[] = []
  for (const part of name.split(/[ -]/)) {
    if (!known.has(part)) known.set(part, pronouncePart(part))
    const both = known.get(part)
    if (!both) return
    british.push(both[0])
    american.push(both[1])
  }
  return [british.join(' '), american.join(' ')]
}
