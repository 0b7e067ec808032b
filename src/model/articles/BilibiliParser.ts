/** A film of Bilibili: a video, one of its pages, and the id of that page's film. */
export interface BilibiliFilm {
  readonly rawFromId: string
  readonly bvid: string
  readonly page: number
  readonly cid?: string
}

function splitLast(text: string, mark: string): [string, string?] {
  const at = text.lastIndexOf(mark)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + mark.length)]
}

/** Articles name such a film by one id, such as "BV1xx_p2_c345". */
export const BilibiliParser = {
  parseStoredFromId(rawFromId: string): BilibiliFilm {
    const [video = '', cid] = splitLast(rawFromId, '_c')
    const [bvid = '', page = ''] = splitLast(video, '_p')
    return { rawFromId, bvid, page: /^\d+$/.test(page) ? Number(page) : 1, ...(cid && { cid }) }
  },

  /** Where everybody can watch it. */
  getPage: ({ bvid, page }: Omit<BilibiliFilm, 'rawFromId'>): string =>
    `https://www.bilibili.com/video/${encodeURIComponent(bvid)}?p=${page}`,

  toStoredFromId: ({ bvid, page, cid }: Omit<BilibiliFilm, 'rawFromId'>): string =>
    `${bvid}_p${page}${cid ? `_c${cid}` : ''}`,
}
