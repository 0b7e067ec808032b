/** The settings that the app gets from its server. Sizes in bytes. */
export const serverConfig = {
  articleMaxLength: 3000,
  /** Another text makes the app fetch generated speech anew. */
  ttsVersion: '1',
  supportAudio: 'mp3,wav,m4a,wma,aac',
  supportVideo: 'mp4,mov,avi,wmv,flv,mkv,webm',
  supportAudioMaxLength: 10 * 1024 * 1024,
  supportVideoMaxLength: 1024 * 1024 * 1024,
  googleDriveEnable: true,
  youtubeUrlEnable: false,
}

/** How learners reach the makers of the app. Scanned from another device, the code opens a letter there. */
export const feedbackChannels = (email: string, qrUrl: string, isChinese: boolean) => [
  {
    name: isChinese ? '邮件联系' : 'E-mail',
    description: isChinese
      ? `提问、报告问题、查询或删除数据：${email}`
      : `Questions, mistakes, and your data: ${email}`,
    type: 'contact',
    method: 'link_or_qr',
    url: `mailto:${email}`,
    qrUrl,
    enabled: true,
    order: 1,
  },
]
