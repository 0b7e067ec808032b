/** Whether a text is written in Chinese, with an English word here and there. */
export const isChinese = (text: string) => (text.match(/\p{Script=Han}/gu)?.length ?? 0) > text.length / 3
