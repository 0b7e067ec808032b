import { months, weekdays } from './classes'
import type { Mistake } from './Mistake'

const upper = (word: string) => word.charAt(0).toUpperCase() + word.slice(1)
/** "May", "March" and "August" are words of their own, and so is "polish". */
const days = [weekdays, months.replace(/\|(?:march|may|august)/g, '')].join('|')

/** For a text that is to be read. In a chat, nobody minds. */
export const capitals: readonly Mistake[] = [
  [/(?<![\w.'’-])i(?=(?:['’](?:m|ll|ve|d))?(?:\s|[,!?]|$))(?! ?\.)/g, 'I', 'I 总是大写。'],
  [
    /(?<=\b(?:live|lives|lived|born|made|work|study|come|comes|came|am|is) (?:in|from) )china\b/g,
    'China',
    '国名的首字母大写。',
  ],
  [
    new RegExp(`(?<![\\w-])(?:${days}|english|chinese|japanese)(?![\\w-])`, 'g'),
    upper,
    '语言、星期和月份的首字母大写。',
  ],
]
