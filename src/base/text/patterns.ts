/** Only English letters, white space and apostrophes. */
export const isEnglish = (text: string) => /^[a-zA-Z\s']+$/.test(text)

export const isEmail = (text: string) => /^\w+([-+.]\w+)*@\w+([-.]\w+)*\.\w+([-.]\w+)*$/.test(text)

export const isUserName = (text: string) => /^[a-zA-Z0-9._-]{3,16}$/.test(text)
