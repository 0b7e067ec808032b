export type FailureKind = 'network' | 'space' | 'permission' | 'unknown'

const spaceTexts = /no space left|disk full|enospc|quota|sqlite_full/i
const permissionTexts = /permission denied|not permitted|notallowederror|securityerror|read-?\s?only/i
const smallestUsefulBytes = 20_000_000

/** How much room the browser grants, and how much of it is taken. */
export const estimateStorage = async () => globalThis.navigator?.storage?.estimate().catch(() => undefined)

/** Why a database can't be opened or installed, as far as the learner can do something about it. */
export function classifyInitFailure(error: unknown, storage?: { quota?: number; usage?: number }): FailureKind {
  const { name, message } = error as Error
  const text = `${name} ${message}`
  if (text.startsWith('NetworkError')) return 'network' // the words of the first start
  if (spaceTexts.test(text)) return 'space'
  if (permissionTexts.test(text)) return 'permission'
  // The engine says no more than "disk I/O error" when the browser grants it no further room.
  const freeBytes = (storage?.quota ?? Number.POSITIVE_INFINITY) - (storage?.usage ?? 0)
  return freeBytes < smallestUsefulBytes ? 'space' : 'unknown'
}
