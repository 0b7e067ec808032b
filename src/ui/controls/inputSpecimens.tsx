/*
 * Shows the counting fields and their neighbours in typical states. The fields are controlled, so
 * small components with a state of their own feed each change back, and `specimens` maps a caption
 * to each component.
 */
import { useState } from 'react'
import { Chips } from './Chips'
import { WordCountDisplay } from './WordCountDisplay'
import { RichWordCountTextField, WordCountTextField } from './WordCountTextField'

function OneLine() {
  const [name, setName] = useState('')
  return <WordCountTextField value={name} onChange={setName} hintText="Enter group name" maxLines={1} wordLimit={10} />
}

function ThreeLines() {
  // Starts beyond the limit of 5 on purpose. The field cuts only when it handles a change, so this
  // text stands whole, with its count too high, until the first edit.
  const [title, setTitle] = useState('The very long story of a small town by the sea, 第一章')
  return (
    <WordCountTextField value={title} onChange={setTitle} hintText="Enter article title" maxLines={3} wordLimit={5} />
  )
}

/**
 * This field shows no counter by default, so a separate one reads the same state. It gets the same
 * limit by hand, and the two numbers must be kept equal.
 */
function Article() {
  const [text, setText] = useState('It was raining.')
  return (
    <>
      <RichWordCountTextField value={text} onChange={setText} aria-label="Article" wordLimit={3000} />
      <WordCountDisplay text={text} wordLimit={3000} />
    </>
  )
}

function Sizes() {
  const [size, setSize] = useState(20)
  return <Chips caption="Size" values={[5, 10, 20, 40]} chosen={size} onChoose={setSize} />
}

/** Every component of this folder in its states, for the page that shows them all to contributors. */
export const specimens = {
  'One of a few values': Sizes,
  'One line, at most 10 words': OneLine,
  'Three lines, beyond the limit': ThreeLines,
  'An article with its count': Article,
  'Counts without and beyond a limit': () => (
    <>
      <WordCountDisplay text="one two three" />
      <WordCountDisplay text="one two three" wordLimit={2} />
    </>
  ),
}
