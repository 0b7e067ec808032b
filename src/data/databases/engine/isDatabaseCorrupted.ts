const corrupt = 11
const notDatabase = 26

/** Damage, or a key that doesn't fit. */
export const isDatabaseCorrupted = (error: unknown) =>
  [corrupt, notDatabase].includes(((error as { resultCode?: number }).resultCode ?? 0) & 255)
