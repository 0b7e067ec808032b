/** The dictionary's files as they lie on the phone, for those who know them from outside. */
export const searchFile = 'dict_search.db'
export const languageFile = (language: string) => `dict_language_${language}.db`

/** Under these names the preferences tell which versions are installed. */
export const versionKeys = 'dbVersion_'
