import { type JsonObject, readIntegerForm, readObject, readRequired, readText } from '#/base/json'

/** One database of the dictionary, as an archive to download. */
export interface FileVersionInfo {
  readonly url: string
  /** The archive with all entries as the configuration names it; `getFullUrl` also knows what to do when it names none. */
  readonly fullUrl: string | null
  /** A higher number than the installed one means an upgrade. */
  readonly version: number
}

export const FileVersionInfo = {
  fromJson: (json: JsonObject): FileVersionInfo => ({
    url: readText(json, 'url') ?? '',
    fullUrl: readText(json, 'fullUrl'),
    version: readIntegerForm(json, 'version') ?? 0,
  }),

  getFullUrl: (file: FileVersionInfo): string => file.fullUrl || file.url,
}

export interface FileVersionInfoConfig {
  readonly dictSearchFile: FileVersionInfo | null
  readonly dictWordFile: FileVersionInfo | null
  /** The translations, by the code of their language. */
  readonly dictLanguageFile: Readonly<Record<string, FileVersionInfo>> | null
}

export const FileVersionInfoConfig = {
  fromJson(json: JsonObject): FileVersionInfoConfig {
    const search = readObject(json, 'dictSearchFile')
    const word = readObject(json, 'dictWordFile')
    const languages = readObject(json, 'dictLanguageFile')
    const readLanguage = (code: string) => FileVersionInfo.fromJson(readRequired(readObject, languages ?? {}, code))
    return {
      dictSearchFile: search && FileVersionInfo.fromJson(search),
      dictWordFile: word && FileVersionInfo.fromJson(word),
      dictLanguageFile:
        languages && Object.fromEntries(Object.keys(languages).map((code) => [code, readLanguage(code)])),
    }
  },

  /** @param host where the archives lie. */
  fromDef: (host: string): FileVersionInfoConfig =>
    FileVersionInfoConfig.fromJson({
      dictSearchFile: { url: `${host}/oskerinGa.base.202411081.db.zip`, version: '3' },
      dictWordFile: {
        url: `${host}/oskerinGa.word.short.4w.202411071.db.zip`,
        fullUrl: `${host}/oskerinGa.word.short.202411071.db.zip`,
        version: '2',
      },
      dictLanguageFile: {
        zh_CN: {
          url: `${host}/oskerinGa.desc.zh-hans.202411141.db.zip`,
          fullUrl: `${host}/oskerinGa.short.zh-hans.202411071.db.zip`,
          version: '3',
        },
        zh_TW: {
          url: `${host}/oskerinGa.desc.zh-hant.202411211.db.zip`,
          fullUrl: `${host}/oskerinGa.short.zh-hant.202411071.db.zip`,
          version: '3',
        },
      },
    }),
}
