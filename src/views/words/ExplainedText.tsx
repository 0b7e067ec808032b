import { type ComponentProps, useState } from 'react'
import { InteractivePlusText } from '#/ui/wordtext'
import { useWordInfoDialog } from './WordInfoDialog'

/** A text of which every word is explained when it is pressed long; it is marked meanwhile. */
export function ExplainedText(text: Omit<ComponentProps<typeof InteractivePlusText>, 'selectedIndex' | 'onLongPress'>) {
  const showWordInfoDialog = useWordInfoDialog()
  const [explained, setExplained] = useState<number>()
  const explain = async (word: string, index: number) => {
    setExplained(index)
    await showWordInfoDialog(word)
    setExplained(undefined)
  }
  return (
    <InteractivePlusText {...text} selectedIndex={explained} onLongPress={(word, index) => void explain(word, index)} />
  )
}
