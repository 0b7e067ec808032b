/*
 * Goes through the introduction of a new learner: language, level, goal and, for some goals, the
 * exam, then the start. After the language has been chosen the app speaks it, so the buttons are
 * then looked up by their Chinese or Japanese names. The tests follow the answers to the request
 * that saves them and to what the learner finds at home afterwards. Held or failing answers of the
 * server show what happens in between.
 */
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, holdBack, test, turnApp } from './fixture'

// Holds for all tests below and makes each begin at the introduction instead of at home.
test.use({ isFirstRun: true })

/**
 * Matches parts of names. Where a short name needs to fit as a whole, the tests call `getByRole`
 * with `exact` themselves.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

test('a new learner answers three questions and is at home', { tag: '@oldest' }, async ({
  page,
  backend,
  shownTexts,
}) => {
  const languages = ['es', 'ja', 'de', 'fr', 'ko']
  backend.behave('/v5/app/config', {
    change: ({ fileVersionInfo, ...usual }) => {
      const { dictLanguageFile } = fileVersionInfo
      // Gives each of the five languages the dictionary entry of Japanese, so that they are on
      // offer. The spreads around it keep whatever else the configuration has.
      const more = Object.fromEntries(languages.map((code) => [code, dictLanguageFile.ja]))
      return { ...usual, fileVersionInfo: { ...fileVersionInfo, dictLanguageFile: { ...dictLanguageFile, ...more } } }
    },
  })
  await page.goto('/')
  await expect(page.getByRole('heading')).toHaveText('English that stays with you')
  await checkAccessibility(page)
  await button(page, 'Get Started').click()

  const offered = page.getByRole('main').last().locator('b')
  const first = ['日本語', '한국어', 'Español', 'Français', 'Deutsch', '简体中文']
  // Compares the first six names in their order. It differs from the order in `languages`, so it
  // is the app that sorts them.
  await expect.poll(async () => (await offered.allTextContents()).slice(0, 6)).toEqual(first)
  await checkAccessibility(page)
  await button(page, '简体中文').click()
  await expect(page.getByRole('heading', { name: '你的英语水平如何？' })).toBeInViewport()
  await checkAccessibility(page)
  // The back key leads to the question before, and the answer is still there.
  await page.goBack()
  await expect(button(page, '简体中文')).toHaveAttribute('aria-pressed', 'true')
  // Choosing the same language once more is what leads forward to the level again.
  await button(page, '简体中文').click()
  await button(page, 'B1').click()
  await expect(button(page, '开始使用')).toBeDisabled()
  await button(page, '出国旅行').click()
  await checkAccessibility(page)

  // As long as this answer is held the waiting goes on, which gives the four texts time to take
  // turns.
  const answer = await holdBack(page, '**/v1/user/guide/save')
  await button(page, '开始使用').click()
  const turns = ['正在配置离线词典…', '正在挑选适合你水平的内容…', '正在准备你的 AI 教练…', '正在定制你的学习路线…']
  // A text that has already made way for the next one still counts, because `shownTexts` keeps it.
  for (const text of turns) await expect.poll(() => shownTexts).toContain(text)
  answer()
  await expect(page).toHaveURL(/\/home$/)
  const [request] = backend.received('POST /v1/user/guide/save')
  expect(request?.body).toEqual({ goals: 'travel_abroad', language: 'zh_CN', level: 'B1' })

  // From here on the language and the words have to come from what was stored, not from the memory
  // of the page.
  await page.reload()
  await page.getByRole('button', { name: '单词', exact: true }).click()
  await expect(page.getByRole('heading', { name: '学习设置' })).toBeVisible() // how the new book shall be learned
  await page.goBack()
  await expect(button(page, '20 待学习')).toBeVisible()
  await page.getByRole('button', { name: '播放', exact: true }).click()
  // Fits "1/20" but not "1/9": the player must have at least ten words.
  await expect(page.getByText(/^1\/\d{2,}$/)).toBeVisible() // the words of the chosen book
  await page.goto('/settings/learning-goals')
  await expect(button(page, '出国旅行')).toHaveAttribute('aria-pressed', 'true')
  // Looks back over the whole test: nothing that was shown at any time may contain one of these
  // two pieces of text.
  expect(shownTexts.filter((text) => /intro_|CERF/.test(text))).toEqual([])
})

test('a language that cannot be fetched can be tried again, what a link asked for opens, and a silent server is told later', async ({
  page,
  backend,
}) => {
  // The two failures are ended separately. The dictionary is mended first, and the learner must
  // get in while the server still refuses the answers.
  const bringFiles = backend.behave('/assets-host/dictionary/*', { status: 404 })
  const bringServer = backend.behave('/v1/user/guide/save', { status: 503 })
  await page.goto('/?link=tavrino://about')
  await button(page, 'Get Started').click()
  await button(page, '日本語').click()
  await button(page, 'A2').click()
  await button(page, '海外旅行').click()
  await button(page, '使ってみる').click()
  const retry = button(page, '再試行')
  await expect(retry).toBeVisible()
  await checkAccessibility(page)
  // Tries once while the file is still missing; the button has to be offered again after a second
  // failure.
  await retry.click()
  await expect(retry).toBeVisible()
  bringFiles()
  await retry.click()
  await expect(page).toHaveURL(/\/about$/)
  await page.goBack()
  await page.getByRole('button', { name: '単語', exact: true }).click()
  // The server does not know the answers yet, so there are no new words.
  await expect(button(page, '0 新出')).toBeVisible()

  bringServer()
  // Coming back to the app is the occasion on which the unsent answers go out again; the 20 new
  // words follow from them.
  await turnApp(page, 'visible')
  await expect(button(page, '20 新出')).toBeVisible()
  // Earlier attempts were received as well, though refused, so the last one is looked at.
  expect(backend.received('/v1/user/guide/save').at(-1)?.body).toMatchObject({ language: 'ja', level: 'A2' })
})

test('who learns for an exam begins with the words of that exam', async ({ page }) => {
  await page.goto('/')
  await button(page, 'Get Started').click()
  await button(page, '简体中文').click()
  await button(page, 'B1').click()
  await button(page, '提高考试成绩').click()
  await expect(button(page, '四级')).toHaveAttribute('aria-pressed', 'true') // usual for the level
  await button(page, '雅思').last().click()
  await checkAccessibility(page)
  await button(page, '开始使用').click()
  await page.getByRole('button', { name: '单词', exact: true }).click()
  await button(page, '完成设置').click()
  // The book is named after the exam that was picked, not after the one that was preselected for
  // the level.
  await expect(button(page, /^雅思词汇/)).toBeVisible()
})

test('who has an account is asked for the language only, and signs in', async ({ page, backend }) => {
  await page.goto('/')
  await button(page, 'Get Started').click()
  await button(page, '简体中文').click()
  await button(page, '我已有账号').click()
  await expect(page.getByRole('heading', { name: '登录或注册' })).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/\/home$/)
  await page.reload()
  // The language alone completes the introduction, so a reload does not bring it back.
  await expect(page).toHaveURL(/\/home$/)
  expect(backend.received('POST /v1/user/guide/save')).toEqual([])
})
