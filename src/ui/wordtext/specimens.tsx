import { useState } from 'react'
import { InteractivePlusText } from './InteractivePlusText'
import { InteractiveWordText } from './InteractiveWordText'
import styles from './specimens.module.css'

const sentence = "She doesn't mind waiting: the 42 well-known gardens open at 9, and she has brought a book."
const bold = new Map(['wait', 'waits', 'waited', 'waiting'].map((word) => [word, styles.bold ?? '']))

function Sentence({ text }: { text: string }) {
  const [selected, setSelected] = useState<number>()
  const [tapped, setTapped] = useState('')
  return (
    <>
      <InteractivePlusText
        text={text}
        highlightWords={bold}
        selectedIndex={selected}
        pressedColor="var(--brand-text-disabled)"
        onTap={setTapped}
        onLongPress={(_, index) => setSelected(index)}
      />
      <output>{tapped}</output>
    </>
  )
}

function Synonyms() {
  const [tapped, setTapped] = useState('')
  const words = ['stay', "don't go", 'hold on', 'well-known', 'remain', 'linger', 'tarry', 'bide']
  return (
    <div className={styles.words}>
      {words.map((word, index) => (
        <InteractiveWordText key={word} text={word} showComma={index < words.length - 1} onTap={setTapped} />
      ))}
      <output>{tapped}</output>
    </div>
  )
}

/** Every component of this folder in its states, for the page that shows them all to contributors. */
export const specimens = {
  'Words of a list': Synonyms,
  'Text: tap a word, press it long to mark it': () => <Sentence text={sentence} />,
  'Text in Chinese and Arabic': () => (
    <>
      <Sentence text="等待 means to wait. 你能等一下吗？" />
      <Sentence text="انتظر من فضلك (wait)." />
    </>
  ),
}
