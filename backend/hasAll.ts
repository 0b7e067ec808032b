import { isDeepStrictEqual } from 'node:util'

/** Whether something is just as wished, whatever else it has: so a wish that comes again is known. */
export const hasAll = <Wished extends object>(whole: Wished, wished: Wished): boolean =>
  Object.entries(wished).every(([name, value]) => isDeepStrictEqual(whole[name as keyof Wished], value))
