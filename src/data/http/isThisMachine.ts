/** The local backend answers without any network. */
export const isThisMachine = (url: string | URL) => /^(.+\.)?localhost$|^127\.|^\[::1]$/.test(new URL(url).hostname)
