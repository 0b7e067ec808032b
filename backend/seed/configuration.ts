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
  es: { name: 'Correo', purpose: 'Preguntas, errores y tus datos: ' },
  ja: { name: 'メール', purpose: 'ご質問、不具合、データについて：' },
  de: { name: 'E-Mail', purpose: 'Fragen, Fehler und deine Daten: ' },
  fr: { name: 'E-mail', purpose: 'Questions, erreurs et tes données : ' },
  pt: { name: 'E-mail', purpose: 'Dúvidas, erros e seus dados: ' },
  it: { name: 'E-mail', purpose: 'Domande, errori e i tuoi dati: ' },
  ko: { name: '이메일', purpose: '질문, 오류, 내 데이터: ' },
  ar: { name: 'البريد الإلكتروني', purpose: 'الأسئلة والأخطاء وبياناتك: ' },
  hi: { name: 'ईमेल', purpose: 'सवाल, गलतियाँ और आपका डेटा: ' },
  ru: { name: 'Почта', purpose: 'Вопросы, ошибки и ваши данные: ' },
  uk: { name: 'Пошта', purpose: 'Запитання, помилки та ваші дані: ' },
  fa: { name: 'ایمیل', purpose: 'پرسش‌ها، خطاها و داده‌های شما: ' },
  nl: { name: 'E-mail', purpose: 'Vragen, fouten en je gegevens: ' },
  pl: { name: 'E-mail', purpose: 'Pytania, błędy i Twoje dane: ' },
  tr: { name: 'E-posta', purpose: 'Sorular, hatalar ve verilerin: ' },
  th: { name: 'อีเมล', purpose: 'คำถาม ข้อผิดพลาด และข้อมูลของคุณ: ' },
  id: { name: 'Email', purpose: 'Pertanyaan, kesalahan, dan datamu: ' },
  vi: { name: 'Email', purpose: 'Câu hỏi, lỗi và dữ liệu của bạn: ' },
  sv: { name: 'E-post', purpose: 'Frågor, fel och dina uppgifter: ' },
  he: { name: 'אימייל', purpose: 'שאלות, שגיאות והנתונים שלכם: ' },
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
