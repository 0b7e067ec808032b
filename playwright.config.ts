import { defineConfig } from '@playwright/test'
import { findBrowser, findOldestBrowser } from './scripts/browser.mjs'

// Whatever this machine is set up for in its `.env`, nothing of a test may reach real services.
for (const name of ['TAVRINO_DOMAIN', 'TAVRINO_CRASH_REPORT_DSN', 'TAVRINO_ANALYTICS_URL']) process.env[name] = ''

/** For the journeys that say so: `test('…', { tag: '@oldest' }, …)`. */
const oldest = findOldestBrowser()

/** Learners' journeys, in a browser that takes itself for a phone. `e2e/fixture.ts` gives each its own backend. */
export default defineConfig({
  testDir: 'e2e',
  globalSetup: ['./scripts/browser.mjs', './backend/prepareTests.ts'],
  fullyParallel: true,
  workers: '75%', // of the processors, since each test keeps a little more than one busy
  // Only a broken program exhausts them, however busy the machine is.
  timeout: 180_000,
  expect: { timeout: 60_000 },
  forbidOnly: Boolean(process.env.CI),
  // A change isn't held up by one test that lost a race. The last lines name it as "flaky": it still has a fault.
  retries: process.env.CI ? 1 : 0,
  reporter: 'list',
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'en-GB',
    timezoneId: 'Asia/Shanghai', // where most learners are: a test must not end on another day on another machine
    // It would fetch the whole app anew for every test. Tests of working offline allow it.
    serviceWorkers: 'block',
    screenshot: 'only-on-failure',
  },
  projects: [
    { name: 'newest', use: { launchOptions: { executablePath: findBrowser() } } },
    ...(oldest ? [{ name: 'oldest', grep: /@oldest/, use: { launchOptions: { executablePath: oldest } } }] : []),
  ],
})
