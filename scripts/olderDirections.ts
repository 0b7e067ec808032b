import type { Plugin } from 'vite'

/** Without weight of its own, so that newer browsers rank all rules as before. */
const mirrored = ':where([data-lacks-dir][dir="rtl"] :not([dir="ltr"], [dir="ltr"] *))'

/**
 * Chromium knows `:dir()` since 120, and drops a rule that has it. Here each gets a second way to match, which the app opens
 * by `data-lacks-dir` (`src/app/olderBrowsers.ts`).
 */
export const olderDirections = (): Plugin => ({
  name: 'older-directions',
  enforce: 'pre',
  transform: {
    filter: { id: /\.css$/ },
    handler: (code) => ({ code: code.replaceAll(':dir(rtl)', `:is(:dir(rtl), ${mirrored})`), map: null }),
  },
})
