import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/** Lets the browser run no scripts in the page but the app's own, should a text ever be taken for a part of it. */
export function ownScripts(): Plugin {
  return {
    name: 'own-scripts',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html) {
        const inline = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(
          ([, script = '']) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`,
        )
        const policy = [
          `script-src 'self' 'wasm-unsafe-eval' ${inline.join(' ')}`,
          "worker-src 'self' blob:",
          "object-src 'none'",
          "base-uri 'none'",
        ]
        const meta = `<meta http-equiv="Content-Security-Policy" content="${policy.join('; ')}" />`
        return html.replace('<meta charset="utf-8" />', `$&\n    ${meta}`)
      },
    },
  }
}
