/*
 * Follows one learner through the analysis of "The Red Kite": a question about its first sentence,
 * then a new topic about a sentence picked from a dialog. The messages in the log show which topic
 * is open. Each step builds on the topics left by the steps before it.
 */
import type { Page } from '@playwright/test'
import { published } from '../backend/articles/published'
import { checkAccessibility, expect, holdBack, test } from './fixture'

const kite = [...published.values()].find(({ title }) => title === 'The Red Kite')
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const messages = (page: Page) => page.getByRole('log').getByRole('listitem')

test('a sentence of an article is explained, and each topic stays a talk of its own', async ({ page }) => {
  await holdBack(page, /\.mp3/) // for good: the voice doesn't go on to the next sentence
  const letTextCome = await holdBack(page, /sentences/)
  await page.goto(`/article?id=${kite?.id}`)
  await button(page, 'Analyze').click() // who is quick needn't tap again
  letTextCome()
  const sentence = kite?.content.split('\n')[0]
  const question = `Please help me understand "${sentence}"`
  await expect(messages(page)).toContainText([question, `${sentence}`])
  await checkAccessibility(page)

  await button(page, 'New Topic').click()
  await expect(messages(page)).toHaveCount(0)
  await button(page, 'Analyze sentence').click()
  await page.getByRole('dialog', { name: 'Analyze sentence' }).getByText('She runs up the green hill.').click()
  await expect(messages(page)).toContainText([/She runs up/, /她跑上绿绿的小山坡/])

  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await button(page, 'Analyze').click()
  // Analyze goes on with the second topic, so the new question and its answer stand after the two
  // messages already there.
  await expect(messages(page)).toContainText([/She runs up/, /她跑上绿绿的小山坡/, question, `${sentence}`])
  await button(page, 'Previous topic').click()
  await expect(messages(page)).toContainText([question, `${sentence}`])
  // An array in `toContainText` may match part of a longer list; the count shows that the other
  // topic's messages are gone.
  await expect(messages(page)).toHaveCount(2)
})
