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
