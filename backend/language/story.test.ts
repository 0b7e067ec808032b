/*
 * Checks what tellStory makes of the plots in the seed file, so editing those plots can break
 * these expectations as much as editing the code.
 */
import { expect, test } from 'vitest'
import { tellStory } from './story'

const wish = { character: '', place: '', theme: 'mystery', twist: '', other: '', length: '150' }

test.each([
  ['a retired pilot who is afraid of birds', 'the pilot', '飞行员'],
  ['a girl with a red umbrella', 'the girl', '女孩'],
  ['a doctor from Shanghai', 'the doctor', '医生'],
  ['two brave mice', 'the mouse', '老鼠'],
  ['一只勇敢的猫', 'the cat', '猫'],
  ['Lily', 'Lily', 'Lily'],
])('tells a story about %s', (character, hero, chinese) => {
  const story = tellStory({ ...wish, character, place: 'the moon' }, 'A2')
  const text = story?.sentences.join('\n') ?? ''
  expect(text).toMatch(new RegExp(`\\b${hero}\\b`, 'i'))
  expect(text).toContain('on the moon')
  expect(text).not.toMatch(/[{}]/)
  expect(story?.translations.join('')).toContain(chinese)
})

// Without the s flag a dot stops at a line break, so the first pattern wants the trait right after
// the sentence that introduces the pilot. The lookaheads forbid a phrase anywhere, or a second
// time. At A1 "can" stays, while at B1 "live" becomes "lived".
test.each([
  [
    'a pilot who is afraid of birds',
    'a small island',
    '',
    'A2',
    /^A pilot .* on a small island\.\nThe pilot was afraid/,
  ],
  ['Two brothers', 'home', 'They live in a tree', 'B1', /one of two brothers .*part\? They lived in a tree\.$/s],
  ['The last dinosaur', 'Beijing', 'she’s a robot', 'C2', /than the last dinosaur\..*part\? She was a robot\.$/s],
  ['a girl', 'Beijing', 'she can fly', 'A1', /^(?!.*(?:A|a) girl.*(?:A|a) girl).*part\? She can fly\.$/s],
  ['my grandmother', 'the moon', '', 'B1', /^(?!.*a grandmother).*my grandmother/s],
  ['I', 'a hospital', '', 'A2', /^(?!.*\bcalled I\b).*learner.* in the hospital/s],
])('%s in %s, %s: reads well in the story', (character, place, twist, level, text) => {
  const story = tellStory({ ...wish, theme: 'friendship', character, place, twist }, level)
  expect(story?.sentences.join('\n')).toMatch(text)
  // Lines added for a trait or twist get an empty translation, which keeps both lists in step.
  expect(story?.translations).toHaveLength(story?.sentences.length ?? 0)
})

test('tells another story each time, and first those of the theme', () => {
  const told: string[] = []
  for (let time = 0; time < 6; time++) told.push(tellStory(wish, 'B1', told)?.title ?? '')
  expect(new Set(told).size).toBe(6)
  // Among plots told equally often the theme decides, then the order in the file, so moving plots
  // there can change these two.
  expect(told.slice(0, 2)).toEqual(['The Painting That Changed', 'The Piano at Midnight'])
})
