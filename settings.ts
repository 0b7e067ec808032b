import { join } from 'node:path'

/**
 * The settings of a build. Each can be set in the environment or in a file named `.env`; the app gets them when it is
 * built, the local backend when it starts.
 */
const defaults = {
  /** The base domain of the services. Empty: all of them answer on the page's own origin. */
  TAVRINO_DOMAIN: '',
  /** The second domain that the app may choose when it answers faster. Only read when a domain is set. */
  TAVRINO_ALTERNATIVE_DOMAIN: '',
  /** The public key of the hosted backend, which goes with every request to it. */
  TAVRINO_DATA_KEY: 'sb_publishable_tavrino',
  /** Signs every request, so that the server notices one that was changed on its way. */
  TAVRINO_SIGNING_SECRET: 'kV3x+TavrinoQ8s/',
  /** Tells the server from where the app was installed. */
  TAVRINO_RELEASE_CHANNEL: 'web',
  /** The app's own link scheme. */
  TAVRINO_LINK_SCHEME: 'tavrino',
  /** The address (DSN) of the crash-report project. Empty: crash reports go to the API server. */
  TAVRINO_CRASH_REPORT_DSN: '',
  /** Where the analytics service takes its events. Empty: they go to the API server. */
  TAVRINO_ANALYTICS_URL: '',
  /** The app's page in a store. Empty: nobody is asked for a rating. */
  TAVRINO_STORE_URL: '',
  /** The product's web site, to which the codes on learners' pictures lead. Empty: to where the app itself lies. */
  TAVRINO_WEBSITE: '',
  /** The web page that takes the links of the payment app where that isn't installed. Empty: such links do nothing. */
  TAVRINO_PAYMENT_PAGE: '',
  /** Where learners reach you. The API server tells the app. */
  TAVRINO_SUPPORT_EMAIL: 'support@tavrino.example',
  /**
   * "real": films of YouTube and Bilibili come from there, as they do with any domain. Otherwise pages of the local backend
   * stand in for both sites.
   */
  TAVRINO_FILM_SITES: '',
  /** Encrypts the files of the dictionary; another one has them built anew. */
  TAVRINO_DICTIONARY_PASSWORD: '3e9d0c5b7f1a4826b0d47c92e6f8a153',
}

export type Settings = Record<keyof typeof defaults, string>

try {
  process.loadEnvFile(join(import.meta.dirname, '.env')) // keeps what the environment has already
} catch {
  // There needn't be such a file.
}

export const settings: Settings = { ...defaults }
for (const name of Object.keys(defaults) as (keyof Settings)[]) settings[name] = process.env[name] ?? defaults[name]
