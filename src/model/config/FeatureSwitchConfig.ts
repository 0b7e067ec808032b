import { isJsonObject, readBoolean, readList } from '#/base/json'
import { logWarning } from '#/base/log'
import { Store } from '#/base/Store'

interface State {
  readonly dictionary: boolean
  readonly glossary: boolean
  readonly study: boolean
  readonly studyShare: boolean
  readonly studyFromCloud: boolean
  readonly reorder: boolean
  readonly account: boolean
  /** The tabs of the home page until the learner puts them into an order of their own. */
  readonly defaultTabOrder: readonly string[]
}

const switches = {
  dictionary: 'dictionary',
  glossary: 'glossary',
  study: 'study',
  studyShare: 'study_share',
  studyFromCloud: 'study_from_cloud',
  reorder: 'reorder',
  account: 'account',
} as const

/** Which parts of the app this build shows: "data/functions.json" among its files can turn some off. */
export class FeatureSwitchConfig extends Store<State> {
  /** @param readAsset gives the text of a file that comes with the app, or fails. */
  constructor(private readonly readAsset: (name: string) => Promise<string>) {
    super({
      dictionary: true,
      glossary: true,
      study: true,
      studyShare: true,
      studyFromCloud: true,
      reorder: true,
      account: true,
      defaultTabOrder: ['dictionary', 'glossary', 'study', 'mine'],
    })
  }

  /** What comes before an unreadable value holds, the rest stays as it is. */
  async init(): Promise<void> {
    try {
      const json: unknown = JSON.parse(await this.readAsset('data/functions.json'))
      if (!isJsonObject(json)) throw new TypeError('not a JSON object')
      for (const [name, key] of Object.entries(switches)) {
        const isOn = readBoolean(json, key)
        if (isOn !== null) this.update({ [name]: isOn })
      }
      const defaultTabOrder = readList(json, 'default_tab_order')?.map(String)
      if (defaultTabOrder) this.update({ defaultTabOrder })
    } catch (exception) {
      logWarning(`Failed to load functions config: ${exception}`)
    }
  }
}
