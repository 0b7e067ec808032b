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

test('tells another story each time, and first those of the theme', () => {
  const told: string[] = []
  for (let time = 0; time < 6; time++) told.push(tellStory(wish, 'B1', told)?.title ?? '')
  expect(new Set(told).size).toBe(6)
  expect(told.slice(0, 2)).toEqual(['The Painting That Changed', 'The Piano at Midnight'])
})
