import { array, boolean, nullish, parse, unknown } from 'valibot'
import { logWarning } from '#/base/log'
import { Store } from '#/base/Store'
import { jsonObject } from '#/base/schema'
import { readAsset } from '#/platform/readAsset'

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
  static make = () => new FeatureSwitchConfig(readAsset)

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
      const json = parse(jsonObject, JSON.parse(await this.readAsset('data/functions.json')))
      for (const [name, key] of Object.entries(switches)) {
        const isOn = parse(nullish(boolean()), json[key]) ?? undefined
        if (isOn !== undefined) this.update({ [name]: isOn })
      }
      const defaultTabOrder = parse(nullish(array(unknown())), json.default_tab_order)
      if (defaultTabOrder) this.update({ defaultTabOrder: defaultTabOrder.map(String) })
    } catch (exception) {
      logWarning(`Failed to load functions config: ${exception}`)
    }
  }
}
