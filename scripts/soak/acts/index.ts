import type { Acts } from './Act'
import { articles } from './articles'
import { friend } from './friend'
import { libraries } from './libraries'
import { sentences } from './sentences'
import { settings } from './settings'
import { talks } from './talks'
import { words } from './words'

/** All that learners do and that must not get lost. */
export const acts: Acts = { ...words, ...sentences, ...talks, ...articles, ...libraries, ...settings, ...friend }
