/*
 * Shows the settings for recorded films and changes them. Every control takes its value from
 * RecordingUiModeSettings and writes straight back to it, so there is no draft to confirm or
 * discard. The tables at the top describe the sliders and switches, which slider() and toggle()
 * turn into controls; cover and colour have components of their own that use the same service.
 * Starting a recording is left to onStart.
 */
import { logHandle } from '#/base/log'
import { useBusy, useService, useStore } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { AppThemeProvider } from '#/model/profile/AppThemeProvider'
import { pickImage } from '#/platform/pickImage'
import { shrinkImage } from '#/platform/shrinkImage'
import { Button, IconButton, Mark } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { SliderOption, SwitchOption } from '#/ui/dialog'
import { LineIcon, signs } from '#/ui/icon'
import { Toasts } from '#/ui/toast'
import { Section } from '#/views/reading/OptionSection'
import { toCssColour } from './ground'
import styles from './RecordingSettingsDialog.module.css'
import { defaultConfig, RecordingUiModeSettings, type UiConfig } from './RecordingUiModeSettings'
import { useCoverAddress } from './useCoverAddress'

/**
 * Gives every field of UiConfig its own name if its type fits Kind and never otherwise, then joins
 * the results: Names<number> is the union of the numeric settings. The tables and toggle() can
 * thus name no setting of the wrong kind.
 */
type Names<Kind> = { [Name in keyof UiConfig]: UiConfig[Name] extends Kind ? Name : never }[keyof UiConfig]

interface Range {
  readonly title?: TextKey
  /** Holds the value and the usual one. */
  readonly text?: TextKey
  readonly min: number
  readonly max: number
  /**
   * The slider gets a number of divisions and not the step: from 10 to 300 in steps of 5 makes 58.
   */
  readonly step: number
}

const padding = { min: 0, max: 100, step: 5 }
/**
 * "satisfies" checks the entries without widening them, so that slider() accepts just the names
 * listed here. A new numeric setting needs an entry before it can have a slider.
 */
const ranges = {
  coverImagePaddingTop: { title: 'Top Padding', min: 0, max: 60, step: 5 },
  dateOverlayTop: { title: 'From Top', min: 10, max: 300, step: 5 },
  dateOverlayRight: { title: 'From Right', min: 10, max: 200, step: 5 },
  dateOverlayOpacity: { title: 'Opacity', min: 0.1, max: 1, step: 0.1 },
  fontSize: { title: 'Font Size', min: 12, max: 24, step: 2 },
  paddingLeft: { text: 'Left: %1s  (Default: %2s)', ...padding },
  paddingRight: { text: 'Right: %1s  (Default: %2s)', ...padding },
  paddingTop: { text: 'Top: %1s  (Default: %2s)', ...padding },
  paddingBottom: { text: 'Bottom: %1s  (Default: %2s)', ...padding },
} as const satisfies Partial<Record<Names<number>, Range>>

/**
 * The dialog goes through the keys, so their order is the order on the screen. Switches that
 * depend on the cover or the date stand in those sections instead.
 */
const switches = {
  hideAppBar: 'Hide App Bar',
  hidePlayerControl: 'Hide Player Controls',
  hideSentenceHighlight: 'Hide Sentence Highlight',
  showLogo: 'Show Logo',
} as const satisfies Partial<Record<Names<boolean>, TextKey>>

/**
 * The order matters beyond the display: ColourChoice takes the first light and the second dark
 * colour as the usual ones. Within a list no colour may occur twice, since each serves as a React
 * key.
 */
const colours = {
  light: [0xffffffff, 0xfff5f5f5, 0xffe3f2fd, 0xffe8f5e9, 0xfffff8e1, 0xfffce4ec],
  dark: [0xff1a1b23, 0xff2a2b33, 0xff1f2027, 0xff212121, 0xff0d47a1, 0xff1b5e20],
}

const coverLimits = { width: 1920, height: 1080, quality: 0.85 }

/** "20.0", "0.35" */
const formatDecimal = (value: number) => (Number.isInteger(value) ? value.toFixed(1) : String(value))

/** How an article looks in films of the app. */
export function RecordingSettingsDialog({ onStart }: { onStart: () => void }) {
  const sprintf = useSprintf()
  const settings = useService(RecordingUiModeSettings)
  // The whole state is selected, so any change renders the dialog again, and the options for cover
  // and date come and go with the settings they belong to.
  const { isEnabled, config } = useStore(settings, (state) => state)

  // The computed key makes a change that holds this one setting only.
  const toggle = (name: Names<boolean>, title: TextKey) => (
    <SwitchOption
      key={name}
      title={sprintf(title)}
      value={config[name]}
      onChange={(isOn) => settings.updateConfigItem({ [name]: isOn })}
    />
  )
  // Takes nothing but the name, so it can be handed to map() as it is. Rounding keeps the number
  // of divisions whole in spite of decimal steps: the opacity has (1 - 0.1) / 0.1, that is 9.
  const slider = (name: keyof typeof ranges) => {
    // The annotation is needed because some entries have no title and others no text; as Range,
    // both are optional. An entry with a title alone gets the plain text with the value and the
    // usual one.
    const { title, text = '%1s  (Default: %2s)', min, max, step }: Range = ranges[name]
    return (
      <SliderOption
        key={name}
        title={title && sprintf(title)}
        valueText={sprintf(text, formatDecimal(config[name]), formatDecimal(defaultConfig[name]))}
        label={config[name].toFixed(2)}
        value={config[name]}
        min={min}
        max={max}
        divisions={Math.round((max - min) / step)}
        onChange={(value) => settings.updateConfigItem({ [name]: value })}
      />
    )
  }
  // While the mode is off, the settings stay visible but inert, out of reach of pointer and
  // keyboard. The switch above them and the start button lie outside that block and still work.
  return (
    <div className={styles.dialog}>
      <div className={styles.main}>
        <SwitchOption title={sprintf('Enable Recording UI Mode')} value={isEnabled} onChange={settings.setEnabled} />
      </div>
      <div className={`${styles.settings} ${CommonStyle.softEdges}`} inert={!isEnabled}>
        <Section title={sprintf('Cover Image')}>
          <CoverChoice path={config.coverImagePath} />
          {config.coverImagePath && (
            <>
              {toggle('coverImageBottomRounded', 'Enable Bottom Rounded Corner')}
              {slider('coverImagePaddingTop')}
            </>
          )}
        </Section>
        <Section>
          {toggle('showDateOverlay', 'Show Date Overlay')}
          {config.showDateOverlay && (
            <>
              {toggle('showAMPM', 'Show AM/PM')}
              {slider('dateOverlayTop')}
              {slider('dateOverlayRight')}
              {slider('dateOverlayOpacity')}
            </>
          )}
        </Section>
        <Section title={sprintf('Switch Settings')}>
          {(Object.keys(switches) as (keyof typeof switches)[]).map((name) => toggle(name, switches[name]))}
        </Section>
        <Section>{slider('fontSize')}</Section>
        <Section title={sprintf('Content Padding')}>
          {(['paddingLeft', 'paddingRight', 'paddingTop', 'paddingBottom'] as const).map(slider)}
        </Section>
        <Section title={sprintf('Background Color')}>
          <ColourChoice />
        </Section>
      </div>
      <Button begins className={styles.start} onClick={onStart}>
        {sprintf('Start Recording')}
      </Button>
    </div>
  )
}

/**
 * An empty path means that there is no cover: then one large button adds it. Otherwise the picture
 * is shown with a button to remove it, which calls setCoverImage() without an argument, and one to
 * replace it.
 */
function CoverChoice({ path }: { path: string }) {
  const sprintf = useSprintf()
  const settings = useService(RecordingUiModeSettings)
  const { showToast } = useService(Toasts)
  // May have no value while a path is set; the frame and its buttons are then drawn without a
  // picture.
  const address = useCoverAddress(path)
  const [isBusy, whileBusy] = useBusy()

  const pick = async () => {
    const picture = await pickImage('gallery')
    // Nothing was chosen, so the present cover stays and no message appears.
    if (!picture) return
    try {
      // Busy covers the shrinking and the storing, not the time in which the learner looks for a
      // picture. If either fails, the same message appears.
      await whileBusy(shrinkImage(picture, coverLimits).then((cover) => settings.setCoverImage(cover)))
    } catch (exception) {
      logHandle(exception, 'Error picking image')
      showToast(sprintf('This picture can’t be read.'))
    }
  }
  if (!path)
    return (
      <button type="button" className={styles.cover} disabled={isBusy} onClick={() => void pick()}>
        <LineIcon path={signs.plus} size={32} />
        {sprintf('Add Cover Image')}
      </button>
    )
  return (
    <>
      <div className={styles.cover}>
        {address && <img src={address} alt={sprintf('Cover Image')} />}
        <IconButton label={sprintf('Remove')} className={styles.remove} onClick={() => void settings.setCoverImage()}>
          <Mark shape="close" />
        </IconButton>
      </div>
      <Button variant="outlined" isBusy={isBusy} onClick={() => void pick()}>
        {sprintf('Change Image')}
      </Button>
    </>
  )
}

/**
 * The colours on offer depend on the theme, and a choice is stored at once as the number from the
 * list.
 */
function ColourChoice() {
  const sprintf = useSprintf()
  const settings = useService(RecordingUiModeSettings)
  const { isEnabled, config } = useStore(settings, (state) => state)
  const { isDark } = useService(AppThemeProvider)
  const [white, surface] = [colours.light[0], colours.dark[1]]
  // While the mode is off, the usual colour of the theme is marked and not the stored one. While
  // it is on, the stored colour is compared by number, so one picked from the list of the other
  // theme leaves every circle unmarked.
  const chosen = isEnabled ? config.backgroundColor : isDark ? surface : white
  return (
    <div className={styles.colours} role="radiogroup" aria-label={sprintf('Background Color')}>
      {colours[isDark ? 'dark' : 'light'].map((colour) => (
        <label key={colour} className={styles.colour} style={{ background: toCssColour(colour) }}>
          <input
            type="radio"
            name="background"
            aria-label={toCssColour(colour).slice(0, 7)}
            checked={colour === chosen}
            onChange={() => settings.updateConfigItem({ backgroundColor: colour })}
          />
          {colour === chosen && <Mark shape="check" size={16} />}
        </label>
      ))}
    </div>
  )
}
