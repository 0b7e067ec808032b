/*
 * Answers what the app asks when it starts. The settings come from the seed and the environment,
 * the version from package.json, and the dictionary files from a manifest on disk. Addresses are
 * built on the origin of the request, so they lead back to the host that the app has reached.
 */
import { readFileSync } from 'node:fs'
import { Hono } from 'hono'
import packageFile from '../../package.json' with { type: 'json' }
import type { ManifestEntry } from '../../scripts/dictionary/files'
import { answer, type Env } from '../answers'
import { feedbackChannels, serverConfig } from '../seed/configuration'
import { settings } from '../settings'

/**
 * Resolved from this module, so the working directory of the server doesn't matter.
 */
const manifest = new URL('../../generated/dictionary/manifest.json', import.meta.url)

/** The versions and addresses of the dictionary files, as the app compares them with its own. */
function dictionaryFiles(origin: string) {
  // Read anew for each request, so a regenerated manifest counts without a restart. If it is
  // missing or isn't JSON, this throws and the request fails.
  const entries: ManifestEntry[] = JSON.parse(readFileSync(manifest, 'utf8'))
  const describe = (kind: ManifestEntry['kind'], language?: string) => {
    // The search and word files are looked up without a language and so match the entries that
    // have none.
    const editions = entries.filter((entry) => entry.kind === kind && entry.language === language)
    const address = (edition: ManifestEntry['edition']) => {
      const archive = editions.find((entry) => entry.edition === edition)?.archive
      return archive && `${origin}/assets-host/dictionary/${archive}`
    }
    // Without a standard edition url is undefined and drops out of the JSON, while a missing full
    // edition is sent as null. The version is that of the first edition found, so all editions of
    // one file have to share it.
    return { url: address('standard'), fullUrl: address('full') ?? null, version: editions[0]?.version }
  }
  // Entries without a language vanish here, and two editions of one language count once.
  const languages = new Set(entries.flatMap((entry) => entry.language ?? []))
  return {
    dictSearchFile: describe('search'),
    dictWordFile: describe('word'),
    dictLanguageFile: Object.fromEntries([...languages].map((language) => [language, describe('language', language)])),
  }
}

/** What the app asks at every start: its settings, and which files are new. */
export const configurations = new Hono<Env>()
  .get('/v5/app/config', (c) => {
    const { origin } = c.var
    const language = c.req.header('accept-language')
    return answer(c, {
      feedBack: feedbackChannels(settings.TAVRINO_SUPPORT_EMAIL, language),
      serverConfig: { audioUrl: `${origin}/assets-host`, supabaseAnonKey: settings.TAVRINO_DATA_KEY, ...serverConfig },
      fileVersionInfo: dictionaryFiles(origin),
      appVersionInfo: { versionName: packageFile.version, buildNumber: '1' }, // nothing newer than the app that it serves
    })
  })
  .get('/v1/app/recordAppStatus', (c) => answer(c))
