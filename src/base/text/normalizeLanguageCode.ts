/** What else the languages are called in word books, translations and settings. */
const aliases = {
  'zh-hans': 'zh_cn zh-cn zh-sg zh-my zh-chs zh-simplified chinese-simplified zh',
  'zh-hant': 'zh_tw zh-tw zh-hk zh-mo zh-cht zh-traditional chinese-traditional',
  en: 'en-us en-gb en-au en-ca en-nz en-za en-in english eng',
  ar: 'ar-sa ar-ae ar-eg ar-dz ar-bh ar-iq ar-jo ar-kw ar-lb ar-ly ar-ma ar-om ar-qa ar-sy ar-tn ar-ye arabic ara',
  es: 'es-es es-mx es-ar es-bo es-cl es-co es-cr es-do es-ec es-gt es-hn es-ni es-pa es-pe es-pr es-py es-sv es-uy es-ve spanish spa',
  fr: 'fr-fr fr-ca fr-be fr-ch fr-lu fr-mc french fra fre',
  de: 'de-de de-at de-ch de-li de-lu german deu ger',
  it: 'it-it it-ch it-sm it-va italian ita',
  pt: 'pt-pt pt-br pt-ao pt-cv pt-gw pt-mz pt-st pt-tl portuguese por',
  ru: 'ru-ru ru-by ru-kz ru-kg ru-md russian rus',
  ja: 'ja-jp japanese jpn',
  ko: 'ko-kr ko-kp korean kor',
  hi: 'hi-in hindi hin',
  th: 'th-th thai tha',
  vi: 'vi-vn vietnamese vie',
  id: 'id-id indonesian ind',
  ms: 'ms-my ms-bn ms-sg malay msa may',
  nl: 'nl-nl nl-be nl-sr dutch nld dut',
  pl: 'pl-pl polish pol',
  tr: 'tr-tr tr-cy turkish tur',
  sv: 'sv-se sv-fi swedish swe',
  no: 'no-no nb-no nn-no norwegian nor',
  da: 'da-dk da-gl danish dan',
  fi: 'fi-fi finnish fin',
  el: 'el-gr el-cy greek ell gre',
  he: 'he-il iw-il hebrew heb',
  uk: 'uk-ua ukrainian ukr',
  cs: 'cs-cz czech ces cze',
  hu: 'hu-hu hungarian hun',
  ro: 'ro-ro ro-md romanian ron rum',
  bg: 'bg-bg bulgarian bul',
  hr: 'hr-hr hr-ba croatian hrv',
  sr: 'sr-rs sr-me sr-ba serbian srp',
  sl: 'sl-si slovenian slv',
  sk: 'sk-sk slovak slk slo',
  lt: 'lt-lt lithuanian lit',
  lv: 'lv-lv latvian lav',
  et: 'et-ee estonian est',
}

/**
 * Turns the table round: the row "pt" gives the pairs "pt-pt" to "pt", "pt-br" to "pt" and so on.
 * Names must be in lower case with one space between them, and one that stood in two rows would
 * lead to the later row's code.
 */
const canonicalCodes = new Map(
  Object.entries(aliases).flatMap(([code, names]) => names.split(' ').map((name) => [name, code])),
)

/** The code under which languages are compared. No text at all means Simplified Chinese, an unknown one stays. */
export function normalizeLanguageCode(code: string): string {
  // Underscores aren't turned into hyphens, so a form with an underscore needs a name of its own
  // in the table, as "zh_cn" has.
  const name = code.trim().toLowerCase()
  // The codes themselves, such as "fr", are mostly no names in the table and come through by the
  // same way as unknown ones. An unknown one is still trimmed and in lower case: " Klingon " gives
  // "klingon". Normalizing a result again changes nothing.
  return name === '' ? 'zh-hans' : (canonicalCodes.get(name) ?? name)
}
