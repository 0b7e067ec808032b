/** Words with an American æ and a British ɑː. */
const bath =
  /^(after|answer|ask|bask|basket|bath|blast|branch|brass|calf|can't|cast|castle|chance|class|contrast|craft|dance|disaster|draft|example|fast|fasten|flask|forecast|france|ghastly|glance|glass|graft|grant|grasp|grass|half|last|laugh|mask|mast|master|nasty|overcast|pass|past|pastor|pasture|path|plant|plaster|raft|rascal|banana|pyjamas|sultana|rather|sample|shaft|slant|staff|task|vast|advance|advantage|aunt|behalf|broadcast|chancellor|command|demand|enchant|enhance|giraffe|lance|photograph|paragraph|trance|alas|morale|moustache|transplant)(s|es|d|ed|r|rs|er|ers|ing|y|ly|room|mate|noon|wards|ward|ful|father|ment|work|port|word|eous|ter)?$/

/** British pronunciations that no rule gives. */
export const britishExceptions = new Map(
  Object.entries({
    of: 'ɒv',
    from: 'frɒm',
    was: 'wɒz',
    what: 'wɒt',
    want: 'wɒnt',
    because: 'bɪˈkɒz',
    schedule: 'ˈʃedjuːl',
    tomato: 'təˈmɑːtəʊ',
    vase: 'vɑːz',
    leisure: 'ˈleʒə',
    either: 'ˈaɪðə',
    neither: 'ˈnaɪðə',
    clerk: 'klɑːk',
    lieutenant: 'lefˈtenənt',
    herb: 'hɜːb',
    route: 'ruːt',
    ate: 'et',
    figure: 'ˈfɪɡə',
    vitamin: 'ˈvɪtəmɪn',
    privacy: 'ˈprɪvəsi',
    garage: 'ˈɡærɑːʒ',
    advertisement: 'ədˈvɜːtɪsmənt',
    laboratory: 'ləˈbɒrətri',
    says: 'sez',
    again: 'əˈɡen',
    been: 'biːn',
    were: 'wɜː',
    anybody: 'ˈenibɒdi',
    everybody: 'ˈevribɒdi',
    somebody: 'ˈsʌmbədi',
    nobody: 'ˈnəʊbədi',
    address: 'əˈdres',
    yogurt: 'ˈjɒɡət',
    ballet: 'ˈbæleɪ',
    cafe: 'ˈkæfeɪ',
    data: 'ˈdeɪtə',
    wrath: 'rɒθ',
    yeah: 'jeə',
    really: 'ˈrɪəli',
    restaurant: 'ˈrestrɒnt',
    dude: 'duːd',
    yours: 'jɔːz',
    zebra: 'ˈzebrə',
    piano: 'piˈænəʊ',
    edinburgh: 'ˈedɪnbrə',
    era: 'ˈɪərə',
    hysteria: 'hɪˈstɪəriə',
    courier: 'ˈkʊriə',
    thorough: 'ˈθʌrə',
    thoroughly: 'ˈθʌrəli',
    syrup: 'ˈsɪrəp',
    urine: 'ˈjʊərɪn',
    pyjamas: 'pəˈdʒɑːməz',
    whereas: 'ˌweərˈæz',
    urdu: 'ˈʊəduː',
    chengdu: 'tʃʌŋˈduː',
  }),
)

/**
 * The patterns test the spelling of the whole word in lower case. The sound comes without its
 * stress digit, but the two sounds after it must keep theirs.
 */
export interface Vowel {
  /** Such as AE, without its stress. */
  sound: string
  isStressed: boolean
  next: string
  afterNext: string
  word: string
}

/**
 * Only vowel codes carry a stress digit, as in AH0; an empty string counts as no vowel.
 */
const isVowel = (sound: string) => /\d/.test(sound)

function beforeR({ sound, isStressed, afterNext, word }: Vowel) {
  // Open means that a vowel follows the R: "sorry" is open and gets ɒ, "car" is not and gets ɑː.
  const isOpen = isVowel(afterNext)
  switch (sound) {
    case 'AA':
      return isOpen && /o|wa|qua/.test(word) ? 'ɒ' : 'ɑː'
    case 'AO':
      // "Orange" gets ɒ. "Story" stays with ɔː because IY follows its R, and "oral" because of its
      // spelling.
      return isOpen && !/^(IY|Y)/.test(afterNext) && isStressed && !/or(al|e)/.test(word) ? 'ɒ' : 'ɔː'
    case 'EH':
      if (!isOpen) return 'eə'
      // This must come before the wider test for "ar": "carry" gets æ here, while "vary" falls
      // through to eə and "very" to e.
      if (/arr|ar[aio][^eou]/.test(word)) return 'æ'
      return /ar|air/.test(word) ? 'eə' : 'e'
    case 'IY':
    case 'IH':
      // Undefined keeps the American vowel, as in "mirror"; "hero" gets ɪə.
      return !isOpen || !/ir|yr/.test(word) ? 'ɪə' : undefined
    case 'UH':
      return 'ʊə'
  }
}

/** How the British say an American vowel; nothing where both say the same. */
export function britishVowel(vowel: Vowel) {
  const { sound, isStressed, next, word } = vowel
  const isBeforeVowel = isVowel(next)
  if (sound === 'OW') return 'əʊ'
  if (sound === 'AS') return 'ɑː'
  if (sound === 'OS') return 'ɒ'
  if (sound === 'AE') return bath.test(word) && isStressed ? 'ɑː' : 'æ'
  if (sound === 'ER') {
    // ER contains its own r, which the British sound only before a vowel. So the r is written
    // here, and "mother" ends in ə alone.
    if (!isStressed) return isBeforeVowel ? 'ər' : 'ə'
    if (!isBeforeVowel) return 'ɜː'
    return /urr|our|wor/.test(word) ? 'ʌr' : 'ɜːr'
  }
  // Has to precede the two rules below, or the "o" in "store" would give it ɒ instead of ɔː.
  if (next === 'R') return beforeR(vowel)
  if (sound === 'AA') return /o|wa|qua/.test(word) ? 'ɒ' : 'ɑː'
  // "Dog" gets ɒ; "bought" and "broad" are kept out by the letters after their "o", and "law" has
  // none.
  if (sound === 'AO') return /o(?![uo]|a[dr])/.test(word) && !/au|aw|al/.test(word) ? 'ɒ' : 'ɔː'
}
