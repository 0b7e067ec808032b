/** They say what kind of thing it is, or nothing: a doctor and a patient are both a 人. */
const common = new Set('的地使人者员性学品物机器具工用不有无大小上下中一')

/** The Chinese characters of a definition that tell what a word means. */
export const meaningOf = (chinese: string): ReadonlySet<string> =>
  new Set(
    chinese
      .replaceAll(/（[^）]*）/g, '')
      .match(/[\u4e00-\u9fff]/g)
      ?.filter((character) => !common.has(character)),
  )

export const isShared = (one: ReadonlySet<string>, other: ReadonlySet<string>) =>
  [...one].some((text) => other.has(text))
