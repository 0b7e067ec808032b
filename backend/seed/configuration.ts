/** The settings that the app gets from its server. Sizes in bytes. */
export const serverConfig = {
  articleMaxLength: 3000,
  /** Another text makes the app fetch generated speech anew. */
  ttsVersion: '1',
  supportAudio: 'mp3,wav,m4a,wma,aac',
  supportVideo: 'mp4,mov,avi,wmv,flv,mkv,webm',
  /** A podcast of an hour has up to 150 MB. */
  supportAudioMaxLength: 200 * 1024 * 1024,
  supportVideoMaxLength: 1024 * 1024 * 1024,
  googleDriveEnable: true,
  youtubeUrlEnable: true,
}

/** What the channels are called, by the language that the app asks in. */
const channelTexts: Readonly<Record<string, { readonly name: string; readonly purpose: string }>> = {
  zh_CN: { name: '邮件联系', purpose: '提问、报告问题、查询或删除数据：' },
  zh_TW: { name: '電子郵件', purpose: '提問、回報問題、查詢或刪除資料：' },
}
const englishTexts = { name: 'E-mail', purpose: 'Questions, mistakes, and your data: ' }

/** How learners reach the makers of the app. */
export function feedbackChannels(email: string, language = '') {
  const { name, purpose } = channelTexts[language] ?? englishTexts
  return [
    {
      name,
      description: purpose + email,
      type: 'contact',
      method: 'link_or_qr',
      url: `mailto:${email}`,
      enabled: true,
      order: 1,
    },
  ]
}
