/** What stands on a learner's invitation: English, simplified and traditional Chinese. */
const texts = [
  ['Every new word opens a door.', '每个新单词，都是一扇新的门。', '每個新單字，都是一扇新的門。'],
  ['Ten minutes a day will take you far.', '每天十分钟，就能走很远。', '每天十分鐘，就能走很遠。'],
  ['Listen first, then say it your own way.', '先听懂，再用自己的话说出来。', '先聽懂，再用自己的話說出來。'],
  ['Come along, it is more fun together!', '一起来吧，结伴学更有意思！', '一起來吧，結伴學更有意思！'],
  ['Mistakes are proof that you are trying.', '说错了，说明你正在努力。', '說錯了，表示你正在努力。'],
  ['Stories make words easy to remember.', '有了故事，单词就好记了。', '有了故事，單字就好記了。'],
] as const

export function invitationTexts(language = '') {
  // zh-TW, zh_HK and zh-Hant-TW get the traditional column, in capitals or not. Other languages,
  // also an empty one, get the simplified column; the English text goes along in `text` for
  // everyone.
  const column = /^zh[-_](TW|HK|Hant)/i.test(language) ? 2 : 1
  return texts.map((row) => ({ text: row[0], translated: row[column] }))
}
