/*
 * Follows the static imports from every entry chunk, adds up the gzipped code of the chunks
 * reached, and fails the build when the sum exceeds the limit.
 */
import { gzipSync } from 'node:zlib'
import type { Plugin } from 'vite'

const firstScreenLimit = 170 * 1024

/** Prints what the learner downloads before the first screen, and stops the build when it grows too large. */
export function sizes(): Plugin {
  return {
    name: 'sizes',
    apply: 'build',
    writeBundle(_, bundle) {
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
      const byName = new Map(chunks.map((chunk) => [chunk.fileName, chunk]))
      const first = new Set<string>()
      // Marks a name before following its imports, so that chunks importing each other end the
      // recursion. What is reached only through `import()` isn't in `imports` and doesn't count.
      const add = (name: string) => {
        if (first.has(name)) return
        first.add(name)
        byName.get(name)?.imports.forEach(add)
      }
      for (const chunk of chunks) if (chunk.isEntry) add(chunk.fileName)

      const size = (names: Iterable<string>) =>
        [...names].reduce((sum, name) => sum + gzipSync(byName.get(name)?.code ?? '').length, 0)
      const needed = size(first)
      console.log(
        `Script before the first screen: ${(needed / 1024).toFixed(0)} KB (gzip), of ${(firstScreenLimit / 1024).toFixed(0)} KB allowed; ` +
          `all script: ${(size(byName.keys()) / 1024).toFixed(0)} KB.`,
      )
      // Exactly 170 KB still passes.
      if (needed > firstScreenLimit)
        this.error('The first screen needs too much script: load a page or a library later.')
    },
  }
}
