import { array, string } from 'valibot'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { read } from '#/base/schema'
import { FeatureSwitchConfig } from '#/model/config/FeatureSwitchConfig'
import { Preferences } from '#/platform/Preferences'

const key = 'tab_order'

/** The order of the home page's parts: "dictionary", "glossary", "study" and, always last, "mine". */
export class TabOrderProvider extends Store<{ readonly tabOrder: readonly string[] }> {
  static make = ({ get }: Services) => new TabOrderProvider(get(Preferences), get(FeatureSwitchConfig))

  constructor(
    private readonly preferences: Pick<Preferences, 'getJson' | 'setJson'>,
    features: { readonly state: { readonly defaultTabOrder: readonly string[] } },
  ) {
    const stored = read(array(string()), preferences.getJson(key))
    super({ tabOrder: stored.ok ? stored.value : features.state.defaultTabOrder })
  }

  updateTabOrder(tabs: readonly string[]) {
    const tabOrder = [...tabs.filter((tab) => tab !== 'mine'), 'mine']
    this.preferences.setJson(key, tabOrder)
    this.update({ tabOrder })
  }
}
