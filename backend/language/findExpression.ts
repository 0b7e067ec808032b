import { expressions } from './knowledge'
import type { Word } from './tagger'

const longest = 5
/** Their words stand together in many a sentence that means something else: "He makes it high", "rice sticks together". */
const misleading = new Set(
  `i see|i think|i know|i mean|you know|see you|what happened|so what|must be|may be|could be|should be|make it|do it|forget it|
  have it|get it|take it|long before|on my side|up to|no more|any more|so that|come along|kind of|sort of|run into|as long as|
  no problem|on board|important to|in a minute|be mean to|the answer to|stick together|come here|go out|get up|go to|get to|
  come to|turn to|out of|in two|in one|in three|in this|in which|in it|let down|settle for|head for|used to|come on|go ahead|go down|
  go up|come up|come out|come off|go off|go over|get over|get down|get in|take in|in that|the old|on it|that is|all that|
  at that|for all|after all that|once a|as it is|not at all|go by|one two|in all|at it|be it|is it|guess what|break up|part of|start with|help with|
  get nowhere|take the cake|ask for it|hit the ceiling|see the light|take the road|let it go|get the hang|have a go|smell of`
    .split('|')
    .map((text) => text.trim()),
)
const particles =
  /^(?:in|on|off|up|down|over|out|through|around|round|by|along|across|about|back|away|under|inside|outside|after|for|with|at|to|from|into)$/
const adverbs = /^(?:in|on|off|up|down|over|out|through|around|round|by|along|across|under)$/
/** These have an object: in "she puts on her coat" she wears it, while in "she gets on the bus" the bus is a place. */
const withObject =
  /^(?:put on|take off|pick up|turn (?:on|off|down|up)|switch (?:on|off)|find out|point out|write down|give up|give back|throw (?:away|out)|wake up|set up|bring up|carry out|fill in|hand (?:in|out)|try on|hang up|cut down|work out|make up|clean up|wash up|call off|hold up|blow out|pay back|cross out|put (?:off|up|away)|get (?:on|off)|look up|run out)$/
const isName = /^(?:NOUN|PROPN|ADJ|NUM)$/
/** These are whole by themselves: "on the whole family" says nothing on the whole. */
const whole =
  /^(?:on the whole|in general|in particular|all the same|in order|on average|at all|in half|at last|at first|at least|after all|the rich|the poor|the old|the young|one day|at once|in short|in full|all over)$/
/** "It depends on the weather" and "How are you getting on?" say something else. */
const wholeSentences = /^(?:it depends|how are you)$/
/** Others that end so stand before a noun: "according to", "listen to". */
const beforeVerb =
  /^(?:want|have|need|hope|seem|ought|like|love|would (?:like|love)|be able|be unable|be going|be about|be ready|glad|happy|sorry|able|ready|plan|decide|try|manage|tend|fail|refuse|learn|begin|start|continue|in order|have got|used|get|come|easy|hard|nice|supposed|be supposed|be likely|be willing) to$/
const time =
  /^(?:a|an|many|several|some|two|three|four|five|six|ten|\d+|hours?|days?|weeks?|months?|years?|ages|long|ever)$/

/** Whether the words are the expression, and not only the same letters: "seven points out of ten" point out nothing. */
function isMeant(english: string, part: readonly Word[], before?: Word, next?: Word, afterNext?: Word): boolean {
  const [first, last] = [part[0] as Word, part.at(-1) as Word]
  const kind = next?.kind ?? 'PUNCT'
  const normal = next?.normal ?? ''
  if (misleading.has(english) || part.some((word) => word.kind === 'PUNCT') || normal === "'s") return false
  // "In the dark woods", "in the morning mist"
  if (first.kind === 'ADP' && /^(?:NOUN|ADJ)$/.test(last.kind) && /^(?:NOUN|PROPN)$/.test(kind)) return false
  if (english === 'a little' || english === 'a bit') return !isName.test(kind)
  if (english === 'as well') return normal !== 'as'
  if (english === 'so far') return !/^(?:from|away)$/.test(normal)
  if (wholeSentences.test(english)) return kind === 'PUNCT' || normal === 'today'
  if (english === 'this time') return !/^(?:next|last|tomorrow|yesterday|of|on)$/.test(normal)
  if (english === 'at home' && /sel(?:f|ves)$/.test(before?.normal ?? '')) return false // "Make yourself at home"
  if (english === 'more than' || english === 'less than') return !/^(?:no|little|not)$/.test(before?.normal ?? '')
  if (whole.test(english)) return !isName.test(kind) && kind !== 'DET' && before?.kind !== 'ADP'
  const isVerb = first.kind === 'VERB' || first.kind === 'AUX'
  // "By cars" isn't "by car"; "went to bed" and "school bags" are what they look like.
  const changes = part.filter((word, at) => word.normal !== english.split(' ')[at]).length
  if (changes > 1) return false
  if (changes > 0 && !isVerb && part.some((word) => word.kind === 'ADP')) return false
  if (
    last.normal === 'to' &&
    (last.kind === 'PART') !== beforeVerb.test(english) &&
    !/^(?:happen|agree|prefer) to$/.test(english)
  )
    return false
  if (/^(?:at|in|on|by|until)$/.test(last.normal) && kind === 'NUM') return false // "arrive at eleven"
  if (
    last.normal === 'at' &&
    /^(?:the|home|night|least|last|first|once|all)$/.test(normal) &&
    /^(?:time|moment|end|same|age|\W|$)/.test(afterNext?.normal ?? '')
  )
    return false // "shouting at the time"
  if (last.normal === 'for' && time.test(normal)) return false
  if (part.length > 2 || !particles.test(last.normal)) return true
  if (!isVerb) return first.kind !== 'NOUN' || english === 'thanks to' // "my left hand in my pocket"
  if (!adverbs.test(last.normal) || withObject.test(english))
    return normal !== 'to' || !/^(?:make|add) up$/.test(english)
  return !/^(?:DET|PRON|NOUN|PROPN|ADJ|NUM)$/.test(kind) && !/^(?:front|of)$/.test(normal)
}

export interface Expression {
  readonly english: string
  readonly chinese: string
  /** In words. */
  readonly length: number
}

/** The longest known expression at this place of a sentence: "be late for" in "She was late for school". */
export function findExpression(words: readonly Word[], start: number): Expression | undefined {
  for (let length = Math.min(longest, words.length - start); length > 1; length--) {
    const part = words.slice(start, start + length)
    const asWritten = part.map(({ normal }) => normal).join(' ')
    const inBaseForms = part.map(({ base }) => base).join(' ')
    const withBase = part.map(({ normal, base }, at) => (at === 0 ? base : normal)).join(' ') // "raining cats and dogs"
    const english = [asWritten, withBase, inBaseForms].find((text) => expressions.has(text))
    const [shown, chinese] = expressions.get(english ?? '') ?? []
    if (
      english &&
      shown &&
      chinese &&
      isMeant(english, part, words[start - 1], words[start + length], words[start + length + 1])
    )
      return { english: shown, length, chinese }
  }
  return undefined
}
