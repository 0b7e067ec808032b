import { playwright } from '@vitest/browser-playwright'
import { defineConfig, mergeConfig } from 'vitest/config'
import { findBrowser } from './scripts/browser.mjs'
import viteConfig from './vite.config.ts'

process.env.NODE_ENV = 'test' // some machines set "production" for everything, where React has no tools for tests

/** Only a broken program exhausts them, however busy the machine is. */
const patience = {
  testTimeout: 180_000,
  hookTimeout: 180_000,
  expect: { poll: { timeout: 60_000 } },
  retry: process.env.CI ? 1 : 0, // as `playwright.config.ts` has it, for the same reason
}

export default defineConfig({
  test: {
    globalSetup: 'backend/hosted/shareProject.ts',
    projects: [
      // Rules and state holders, in plain Node. Calendar rules must hold on both sides of the world.
      mergeConfig(viteConfig, {
        test: {
          name: 'logic',
          include: ['{src,backend,scripts}/**/*.test.ts'],
          exclude: ['**/node_modules/**'],
          env: { TZ: 'Asia/Shanghai' },
          setupFiles: ['src/base/testing/setup.ts'],
          ...patience,
        },
      }),
      // Components whose drawing is the risk, in a real browser.
      mergeConfig(viteConfig, {
        define: { ...viteConfig.define }, // each project takes its own apart
        // A package that Vite meets in the middle of a run makes it start over. It finds all but those of workers and of
        // the test library by itself.
        optimizeDeps: { entries: ['src/**/*.test.tsx'], include: ['@evolu/sqlite-wasm', 'react-dom/client'] },
        test: {
          name: 'components',
          include: ['src/**/*.test.tsx'],
          globalSetup: 'scripts/browser.mjs',
          setupFiles: ['src/ui/testing/setup.ts'],
          isolate: false,
          ...patience,
          maxWorkers: '50%', // fingers that move in real time need a processor to spare
          sequence: { groupOrder: 1 },
          browser: {
            enabled: true,
            headless: true,
            api: { host: '127.0.0.1' },
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath: findBrowser() } }),
            instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
          },
        },
      }),
    ],
  },
})
