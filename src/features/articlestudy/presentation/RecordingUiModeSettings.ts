import { boolean, type InferOutput, nullish, number, object, parse, pipe, readonly, string, transform } from 'valibot'
import type { JsonObject } from '#/base/json'
import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { jsonObject } from '#/base/schema'
import { StoredRecord } from '#/model/profile/StoredRecord'
import { documents } from '#/platform/cachePaths'
import { Files } from '#/platform/Files'
import { Preferences } from '#/platform/Preferences'

const white = 0xffffffff
const folder = `${documents}/presentation`

const formerPaddings = { paddingLeft: 10, paddingTop: 10, paddingRight: 10, paddingBottom: 20 }

/** The text once had a margin of its own, which was saved with all the rest. What is saved since then says so by its `version`. */
function carryOver(stored: JsonObject): JsonObject {
  const isFormer = Object.entries(formerPaddings).every(([side, width]) => stored[side] === width)
  if (!isFormer || stored.version) return stored
  return { ...stored, paddingLeft: 0, paddingRight: 0, paddingBottom: 0 }
}

/** How an article looks while its screen is recorded. Lengths are in pixels, colours are whole numbers: 0xAARRGGBB. */
export type UiConfig = InferOutput<typeof uiConfigSchema>
const uiConfigSchema = pipe(
  jsonObject,
  transform(carryOver),
  object({
    fontSize: nullish(number(), 16),
    paddingLeft: nullish(number(), 0),
    paddingTop: nullish(number(), 10),
    paddingRight: nullish(number(), 0),
    paddingBottom: nullish(number(), 0),
    backgroundColor: nullish(number(), white),
    hideAppBar: nullish(boolean(), false),
    hidePlayerControl: nullish(boolean(), false),
    showLogo: nullish(boolean(), false),
    showDateOverlay: nullish(boolean(), false),
    dateOverlayTop: nullish(number(), 20),
    dateOverlayRight: nullish(number(), 20),
    showAMPM: nullish(boolean(), false),
    hideSentenceHighlight: nullish(boolean(), false),
    dateOverlayOpacity: nullish(number(), 0.35),
    /** Empty without a picture. */
    coverImagePath: nullish(string(), ''),
    coverImageBottomRounded: nullish(boolean(), false),
    coverImagePaddingTop: nullish(number(), 0),
    version: nullish(number(), 2),
  }),
  readonly(),
)

/** What every article looks like. */
export const defaultConfig: UiConfig = parse(uiConfigSchema, {})

interface State {
  /** Never for longer than the app runs. */
  readonly isEnabled: boolean
  /** The usual one while the mode is off, whatever is saved. */
  readonly config: UiConfig
}

/**
 * For whoever makes films of the app: shows articles without what would disturb there. It belongs to the phone whose screen
 * is recorded; the app itself records nothing.
 */
export class RecordingUiModeSettings extends Store<State> {
  static make = ({ get }: Services) => new RecordingUiModeSettings(get(Preferences), get(Files))

  readonly #saved: StoredRecord<UiConfig>

  constructor(
    preferences: Preferences,
    private readonly files: Pick<Files, 'write' | 'remove'>,
  ) {
    super({ isEnabled: false, config: defaultConfig })
    this.#saved = new StoredRecord(preferences, 'recording_ui_mode_settings', uiConfigSchema)
    this.#saved.subscribe(() => this.setEnabled(this.state.isEnabled))
  }

  readonly setEnabled = (isEnabled: boolean) =>
    this.update({ isEnabled, config: isEnabled ? this.#saved.state : defaultConfig })

  updateConfigItem(values: Partial<UiConfig>) {
    this.#saved.change(values)
  }

  /** Nothing removes it. Fails when the phone has no room for it. */
  async setCoverImage(picture?: Blob) {
    const former = this.#saved.state.coverImagePath
    const coverImagePath = picture ? `${folder}/${crypto.randomUUID()}.jpg` : ''
    if (picture) await this.files.write(coverImagePath, picture)
    this.updateConfigItem({ coverImagePath })
    if (former) await this.files.remove(former).catch((exception) => logHandle(exception, 'A former cover stays'))
  }
}
