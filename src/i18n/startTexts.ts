/** What a Chinese phone says when the start fails because not even the tables of texts have come. */
export const startTexts: Readonly<Record<string, Readonly<Record<string, string>>>> = {
  zh_CN: {
    'Tavrino could not start': 'Tavrino 无法启动',
    'Check your connection and try again.': '请检查网络连接后重试。',
    Retry: '重试',
  },
  zh_TW: {
    'Tavrino could not start': 'Tavrino 無法啟動',
    'Check your connection and try again.': '請檢查網路連線後重試。',
    Retry: '重試',
  },
}
