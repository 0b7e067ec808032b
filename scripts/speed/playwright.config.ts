import { defineConfig } from '@playwright/test'
import journeys from '../../playwright.config'

/** Not tests but measurements: they say how fast the app is and never fail for it. One at a time, on a quiet machine. */
export default defineConfig({
  ...journeys,
  testDir: '.',
  testMatch: '*.speed.ts',
  outputDir: 'test-results',
  globalSetup: ['../browser.mjs', '../../backend/prepareTests.ts'],
  workers: 1,
  retries: 0,
  timeout: 600_000,
  reporter: './SpeedTable.ts',
})
