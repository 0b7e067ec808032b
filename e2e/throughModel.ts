import type { Fixtures } from '@playwright/test'
import { StandInModel } from '../backend/language/StandInModel'
import { type Backend, startBackend } from '../backend/server'

/** `test.extend(throughModel('chat'))`: the coach answers, or hears, through a model, and the test says what it says. */
export const throughModel = (
  server: 'chat' | 'hearing',
): Fixtures<{ model: StandInModel }, object, { backend: Backend }> => ({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads from the pattern what a fixture needs
  model: async ({}, use) => {
    const model = new StandInModel()
    await use(model)
    model.close()
  },
  backend: async ({ model }, use) => {
    const languageServers = { [server]: await model.start() }
    const backend = await startBackend({ app: process.env.APP_UNDER_TEST, languageServers })
    await use(backend)
    await backend.close()
  },
})
