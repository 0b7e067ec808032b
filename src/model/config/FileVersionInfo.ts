import { type InferOutput, nullish, pipe, readonly, record as recordOf, string, transform } from 'valibot'
import { maybe, record, wholeNumberForm } from '#/base/schema'

/** One database of the dictionary, as an archive to download. */
export type FileVersionInfo = InferOutput<typeof fileVersionInfoSchema>
export const fileVersionInfoSchema = record({
  url: nullish(string(), ''),
  /** The archive with all entries as the configuration names it; `getFullUrl` also knows what to do when it names none. */
  fullUrl: maybe(string()),
  /** A higher number than the installed one means an upgrade. */
  version: pipe(
    wholeNumberForm,
    transform((version) => version ?? 0),
  ),
})

export const FileVersionInfo = {
  getFullUrl: (file: FileVersionInfo): string => file.fullUrl || file.url,
}

export type FileVersionInfoConfig = InferOutput<typeof fileVersionInfoConfigSchema>
export const fileVersionInfoConfigSchema = record({
  dictSearchFile: maybe(fileVersionInfoSchema),
  dictWordFile: maybe(fileVersionInfoSchema),
  /** The translations, by the code of their language. */
  dictLanguageFile: maybe(pipe(recordOf(string(), fileVersionInfoSchema), readonly())),
})

/** The archives of this version of the app. @param host where they lie. */
export const usualFiles = (host: string): FileVersionInfoConfig => ({
  dictSearchFile: { url: `${host}/oskerinGa.base.202411081.db.zip`, fullUrl: null, version: 3 },
  dictWordFile: {
    url: `${host}/oskerinGa.word.short.4w.202411071.db.zip`,
    fullUrl: `${host}/oskerinGa.word.short.202411071.db.zip`,
    version: 2,
  },
  dictLanguageFile: {
    zh_CN: {
      url: `${host}/oskerinGa.desc.zh-hans.202411141.db.zip`,
      fullUrl: `${host}/oskerinGa.short.zh-hans.202411071.db.zip`,
      version: 3,
    },
    zh_TW: {
      url: `${host}/oskerinGa.desc.zh-hant.202411211.db.zip`,
      fullUrl: `${host}/oskerinGa.short.zh-hant.202411071.db.zip`,
      version: 3,
    },
  },
})
