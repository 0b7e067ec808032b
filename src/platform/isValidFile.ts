import type { Files } from './Files'

/** A downloaded file of so few bytes is an excuse, no medium. */
export const tooSmall = 50

/** Whether a downloaded file is there to be used. */
export const isValidFile = async (files: Pick<Files, 'info'>, path: string): Promise<boolean> =>
  ((await files.info(path))?.size ?? 0) > tooSmall
