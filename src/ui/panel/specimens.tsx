/*
 * Gathers samples of the panels under the names they are shown by. Each entry is a function that
 * returns elements; samples that react to taps are components of their own, so their state lives
 * with them and not in the table. Callbacks that have nothing to show for themselves are empty.
 * The menu sample needs the `Navigator` service around it, since it opens a popup.
 */
import { useState } from 'react'
import { Button } from '#/ui/controls'
import layout from '#/ui/controls/specimens.module.css'
import { Icon } from '#/ui/icon'
import { ActivityHeaderBackground } from './ActivityHeaderBackground'
import { AppLogo } from './AppLogo'
import { AutoSizeText } from './AutoSizeText'
import { BottomProgressBar } from './BottomProgressBar'
import { Figures } from './Figures'
import { GroupPanel, GroupView, ItemSecondTitle, ItemTitle } from './GroupPanel'
import { IconPanel } from './IconPanel'
import { ItemTile } from './ItemTile'
import { MenuPanel } from './MenuPanel'
import { PageViewIndicator } from './PageViewIndicator'
import { ReproducibleText } from './ReproducibleText'
import { RoundedLine } from './RoundedLine'
import { SelectionItem } from './SelectionItem'
import styles from './specimens.module.css'
import { TipsBanner } from './TipsBanner'

/**
 * Covers the forms of `ItemTile`: a value with an arrow, a long subtitle with an icon, a row that
 * can't be tapped and so has no arrow, a working switch, and a disabled one that is off because it
 * has no value.
 */
function Settings() {
  // The switch shows what it is given, so without this state a tap would not move it.
  const [isOn, setOn] = useState(true)
  return (
    <GroupView title="Study">
      <GroupPanel>
        <ItemTile title="Interface language" value="English" onTap={() => {}} />
        <ItemTile
          title="Learning reminder"
          subtitle="Tells you once a day when there are words to review, at the time of day at which you usually learn"
          leading={<Icon name="notice" size={20} />}
          onTap={() => {}}
        />
        <ItemTile title="Version" value="1.18.0" />
        <ItemTile type="switchItem" title="Play words automatically" value={isOn} onTap={setOn} />
        <ItemTile type="switchItem" title="Not now" isEnabled={false} onTap={() => {}} />
      </GroupPanel>
    </GroupView>
  )
}

/**
 * Returns a list without an element around it, so the cards become direct children of whatever
 * shows the sample, and each needs a key.
 */
function Levels() {
  // Holds the name of the one chosen level. Comparing each card with it means that choosing one
  // card clears the other, and tapping the chosen card changes nothing.
  const [chosen, setChosen] = useState('Beginner')
  return ['Beginner', 'Independent'].map((level) => (
    <SelectionItem key={level} isSelected={level === chosen} onTap={() => setChosen(level)}>
      <ItemTitle>{level}</ItemTitle>
      <ItemSecondTitle>{'Everyday words and short sentences'}</ItemSecondTitle>
    </SelectionItem>
  ))
}

/**
 * The button switches the text between a tip and null, to show the banner folding both ways. While
 * it folds away, `TipsBanner` still shows the last text, which it remembers itself.
 */
function Tip() {
  const [isNew, setNew] = useState(true)
  return (
    <>
      <TipsBanner text={isNew ? 'Tap to play, double tap to collect' : null} padding="3px 0 3px 8px" />
      <Button variant="text" onClick={() => setNew(!isNew)}>
        {'Done that'}
      </Button>
    </>
  )
}

function Logo() {
  // Starts at 70; each tap takes the size from 190, so it goes to 120 and back to 70. Both are
  // above 65, so the corner radius stays at 20 and just the size changes.
  const [size, setSize] = useState(70)
  return (
    <button type="button" aria-label="Other size" onClick={() => setSize(190 - size)}>
      <AppLogo size={size} />
    </button>
  )
}

/** Every component of this folder in its states, for the page that shows them all to contributors. */
export const specimens = {
  'Group of setting rows': () => <Settings />,
  'Selectable cards': () => <Levels />,
  // The choice is dropped here; what the sample shows is the menu opening and closing, and the
  // look of a destructive entry beside a usual one.
  Menu: () => (
    <MenuPanel
      items={[
        { key: 'settings', title: 'Settings', icon: 'edit' },
        { key: 'clear', title: 'Clear', icon: 'list_item_delete', isDestructive: true },
      ]}
      onSelected={() => {}}
    />
  ),
  'Icon panels': () => (
    <div className={layout.row}>
      <IconPanel size={18} radius={4} background="var(--brand-strong)">
        <Icon name="startLearning" size={14} className={styles.white} />
      </IconPanel>
      <IconPanel size={36} background="var(--surface)" label="Menu" onTap={() => {}}>
        <Icon name="homeStudyMenu" size={20} />
      </IconPanel>
      <IconPanel size={65} background="var(--brand-strong)" caption={<span>{'Message'}</span>} onTap={() => {}}>
        <Icon name="chat" size={30} className={styles.white} />
      </IconPanel>
      <IconPanel size={65} radius={16} background="var(--background-panel-button)">
        <Icon name="tabGlossary" size={32} />
      </IconPanel>
    </div>
  ),
  'Marks of pages': () => <PageViewIndicator count={5} index={1} />,
  // The labels serve as keys of the object, so they have to differ; they appear in the order
  // written here.
  Figures: () => <Figures figures={{ Words: 120, Days: 7 }} />,
  'Text to copy': () => <ReproducibleText text="K7QF-29" onCopy={() => {}} />,
  Tip: () => <Tip />,
  'Text as large as it fits': () => (
    <>
      <AutoSizeText text="serendipity" maxFontSize={32} />
      <AutoSizeText text={'It is never too late to be what you might have been. '.repeat(3)} maxFontSize={32} />
    </>
  ),
  'Progress with a message': () => (
    <div className={layout.column}>
      <BottomProgressBar
        state={{ progress: 0.62, message: 'Preparing your plan', showPercent: true, isLoading: false }}
        backgroundColor="var(--grey-200)"
      />
      <BottomProgressBar
        state={{ progress: 0.3, message: 'Connecting', showPercent: true, isLoading: true }}
        backgroundColor="var(--grey-200)"
      />
    </div>
  ),
  // Tapping the logo shows its change of size.
  Logo: () => <Logo />,
  'Ground of page headers': () => (
    <div className={styles.header}>
      <ActivityHeaderBackground>{'apple'}</ActivityHeaderBackground>
    </div>
  ),
  'Handle of sheets': () => <RoundedLine />,
}
