/*
 * Compares the app's word search in a browser with the same search on native SQLite, over the same
 * 300,000 headwords. It writes an encrypted database, serves it packed in place of the app's,
 * opens the page in Chromium and gives both sides the same prefixes in four rounds. Medians and 95
 * % quantiles go to the console, and the exit code tells whether the limits were kept.
 */
import { readFileSync, rmSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { chromium } from 'playwright'
import { createServer } from 'vite'
import { pack } from '#/data/databases/dictionary/pack'
import * as tables from '#/data/databases/dictionary/tables'
import { WordTable } from '#/data/databases/dictionary/WordTable'
import { findBrowser } from '../browser.mjs'
import { makeHeadwords, makePrefixes } from './headwords'
import { measure, quantile } from './measure'
import { NativeDatabase } from './nativeDatabase'
import type { Bench } from './page'

const password = 'benchmark'
const folder = join(import.meta.dirname, '.data')
const file = join(folder, 'dict_search.db')

/** As the dictionary's own files: encrypted, the most frequent word first. */
function makeFile(headwords: readonly string[]) {
  const database = new NativeDatabase(file, password)
  for (const { createTable, createIndexes } of [tables.search, tables.tense])
    database.execute(createTable + createIndexes.join(''))
  database.insert(
    'INSERT INTO search (dictId, name, description, frq) VALUES (?, ?, ?, ?)',
    headwords.map((name, index) => {
      const description = `n. ${name}, said in other words for the sake of its length`
      // Index 255 gets the id 0000000000ff and the frequency 3,000,000 / 256, cut to 11,718. The
      // frequency falls with the index, down to 10 for the last of 300,000, so the order of the
      // headwords is their rank.
      return [index.toString(16).padStart(12, '0'), name, description, Math.floor(3e6 / (index + 1))]
    }),
  )
  database.close()
}

/** Serves the page with that file in place of the one that comes with the app. */
async function startServer() {
  const packed = await pack(new Uint8Array(readFileSync(file)), password)
  const bigDictionary = {
    name: 'big-dictionary',
    // The void matters: use() returns the middleware app, itself a function, and Vite would call a
    // returned function as a second hook. Added here, the handler comes before Vite's own, which
    // would serve the app's file.
    configureServer: ({ middlewares }: Awaited<ReturnType<typeof createServer>>) =>
      void middlewares.use('/assets/db/dict_search.db.pack', (_, response) => response.end(packed)),
  }
  const headers = {
    // Without them the browser's clock is a tenth of a millisecond coarse.
    'cross-origin-opener-policy': 'same-origin',
    'cross-origin-embedder-policy': 'require-corp',
  }
  // Port 0 lets the system choose a free port, so the address is only known from resolvedUrls,
  // after listen().
  const server = await createServer({
    logLevel: 'error',
    plugins: [bigDictionary],
    server: { host: '127.0.0.1', port: 0, hmr: false, watch: null, headers },
  })
  await server.listen()
  return server
}

// An interrupted run may have left the folder, and mkdir() without the recursive option fails if
// it exists.
rmSync(folder, { recursive: true, force: true })
await mkdir(folder)
const headwords = makeHeadwords(300_000)
makeFile(headwords)
const native = new NativeDatabase(file, password)
/**
 * The table gets the native connection whenever it asks for a database. That has only rows() in
 * common with the app's, hence the cast: a search that needed another method would fail here.
 */
const nativeTable = new WordTable({ use: async (work) => work(native as never) })
const server = await startServer()
// A browser without a profile keeps its files in another process, where reading them takes a hundred times as long.
const browser = await chromium.launchPersistentContext(join(folder, 'profile'), { executablePath: findBrowser() })
const rounds: { name: string; native: number[]; app: number[] }[] = []
try {
  const page = await browser.newPage()
  await page.goto(`${server.resolvedUrls?.local[0]}scripts/bench/page.html`)
  // Waits until the page's script has set window.bench, and gives a handle to it: the object
  // itself stays in the page.
  const bench = await page.waitForFunction(() => (window as { bench?: Bench }).bench)
  const start = performance.now()
  // The function runs in the page, where this module's constants don't exist, so the password goes
  // along as an argument.
  const count = await bench.evaluate((bench, password) => bench?.open(password), password)
  console.log(`${count} headwords installed and opened in ${((performance.now() - start) / 1000).toFixed(1)} s.`)

  for (const name of ['just opened', 'second round', 'third round', 'fourth round']) {
    const prefixes = makePrefixes(headwords, 200)
    const app = await bench.evaluate((bench, prefixes) => bench?.search(prefixes), prefixes)
    if (!app) throw new Error('The page is gone')
    // The native searches begin only when the app's are done, so the two don't compete for the
    // processor.
    rounds.push({ name, app, native: await measure(prefixes, (prefix) => nativeTable.searchWordsByName(prefix)) })
  }
} finally {
  await browser.close()
  await server.close()
  native.close()
  rmSync(folder, { recursive: true, force: true })
}

/**
 * Pools the single times of all rounds: the quantiles of the last row are taken over all searches,
 * not averaged from those of the rounds.
 */
const all = {
  name: 'all',
  native: rounds.flatMap(({ native }) => native),
  app: rounds.flatMap(({ app }) => app),
}
const table = [...rounds, all].map(({ name, native, app }) => ({
  searches: name,
  'native median': quantile(native, 0.5),
  'native 95 %': quantile(native, 0.95),
  'app median': quantile(app, 0.5),
  'app 95 %': quantile(app, 0.95),
  'times as long': quantile(app, 0.5) / quantile(native, 0.5),
}))
console.log('Searches by the first 1 to 8 letters, from the page into the worker and back, in milliseconds:')
const round = (value: string | number) => (typeof value === 'number' ? Number(value.toFixed(2)) : value)
console.table(table.map((row) => Object.fromEntries(Object.entries(row).map(([key, value]) => [key, round(value)]))))

/**
 * The median is judged relative to this machine, the slow end absolutely: with a native median of
 * 0.4 ms the app may take 1.2 ms, but its 95 % must stay below 6 ms on any machine.
 */
const isFastEnough = quantile(all.app, 0.5) <= 3 * quantile(all.native, 0.5) && quantile(all.app, 0.95) < 6
console.log(isFastEnough ? 'Fast enough.' : 'Too slow: the limits are 3 times as long as native and 6 ms for 95 %.')
process.exitCode = isFastEnough ? 0 : 1
