import type { Talk } from '../Talk'
import { beginners } from './beginners'
import { independent } from './independent'
import { proficient } from './proficient'

/** From the easiest on. Learners choose them by their number, too. */
export const talks: readonly Talk[] = [...beginners, ...independent, ...proficient]
