/** Words that no file of the dictionary has, so that the app must ask for them. */
export const onlineWords = [
  {
    dictId: 'online-zorbing',
    word: 'zorbing',
    syllable: 'zorb-ing',
    phonetic: ['ˈzɔːbɪŋ', 'ˈzɔːrbɪŋ'],
    definition: 'n. the sport of rolling down a hill inside a large clear ball',
    translation: 'n. 太空球运动（人在透明大球里滚下山坡）',
    associates: [
      { s: 'bungee jumping', t: '蹦极' },
      { s: 'extreme sport', t: '极限运动' },
    ],
    phrases: [{ s: 'go zorbing', t: '去玩太空球' }],
    exampleSentences: [
      { s: 'We went zorbing on the last day of our holiday.', t: '假期的最后一天，我们去玩了太空球。' },
      { s: 'Zorbing looks dangerous, but the ball keeps you safe.', t: '太空球看起来危险，不过有球保护着你。' },
    ],
    nativeExampleSentences: [
      { i: 'zorbing-1', s: 'Have you ever tried zorbing?', t: '你玩过太空球吗？', q: 'A holiday in New Zealand' },
    ],
  },
  {
    dictId: 'online-phubbing',
    word: 'phubbing',
    syllable: 'phub-bing',
    phonetic: ['ˈfʌbɪŋ', 'ˈfʌbɪŋ'],
    definition: 'n. looking at your phone instead of paying attention to the people you are with',
    translation: 'n. 低头症（只顾看手机而冷落身边的人）',
    phrases: [{ s: 'stop phubbing', t: '别再只顾着看手机' }],
    exampleSentences: [{ s: 'Phubbing at dinner is rude.', t: '吃饭时只顾看手机是不礼貌的。' }],
  },
]

/** What the recordings of native speakers say, by their ids. */
export const recordings: ReadonlyMap<string, string> = new Map(
  onlineWords.flatMap(({ nativeExampleSentences = [] }) => nativeExampleSentences.map(({ i, s }) => [i, s])),
)
