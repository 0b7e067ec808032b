/*
 * Runs whole sentences through readWords and findVerbs and compares all that was found with one
 * expected string. The first table gives the verbs and their uses where these can be told. The
 * second holds sentences where saying nothing is the right result.
 */
import { expect, test } from 'vitest'
import { findVerbs } from './findVerbs'
import { readWords } from './tagger'

/**
 * One string holds the whole list in order, so a missing, extra or misplaced verb fails just as a
 * wrong use does.
 */
const read = (sentence: string) =>
  findVerbs(readWords(sentence))
    .map(({ words, use }) => `${words}: ${use}`)
    .join(', ')

test.each([
  ["I didn't see him.", "didn't see: past"],
  ['How long have you been here?', 'have … been: presentPerfect'],
  ['What are you doing?', 'are … doing: presentProgressive'],
  ['Does your sister live in Beijing?', 'Does … live: present'],
  ['Where did the old man go?', 'did … go: past'],
  ['I’m a student.', "I'm: present"],
  ['He can swim, and she will be working.', 'can swim: can, will be working: futureProgressive'],
  ['She read the letter.', 'read: past'],
  ['He used to live here.', 'used to live: usedTo'],
  ['We are going to eat.', 'are going to eat: goingTo'],
  ['The bridge was built in 1890.', 'was built: passive'],
  ['You should have told me.', 'should have told: modalPerfect'],
  ['Many plants have been killed by too much water.', 'have been killed: presentPerfect'],
  ['By May she will have finished it.', 'will have finished: futurePerfect'],
  ['May I come in?', 'May … come: may'],
  ['There is some cake left.', 'is: present'],
  ['Only then did I understand.', 'did … understand: past'],
  ['If I had known, I would have come.', 'had known: unreal, would have come: unreal'],
])('%s: %s', (sentence, verbs) => {
  expect(read(sentence)).toBe(verbs)
})

// Each has a form that could mislead: "called" in "The man called Tom left early" looks like a
// past but is a participle.
test.each([
  'I cut my finger.', // today or yesterday
  'I am used to it.',
  'According to him.',
  'My hobby is reading.',
  'The man called Tom left early.',
  'A knife is used to cut bread.',
  'He’s gone.',
  'If only I were there.',
  'You needn’t have come.',
  'Had I known it.',
  'Need I say more?',
  'My bag was missing.',
  'As if he were looking for something.',
  'If only I had known.',
  'Were it not for you, no.',
])('says nothing of the verb in "%s"', (sentence) => {
  expect(read(sentence)).toBe('')
})
