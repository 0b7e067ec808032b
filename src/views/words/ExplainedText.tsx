import { type ComponentProps, useState } from 'react'
import { InteractivePlusText } from '#/ui/wordtext'
import { useWordInfoDialog } from './WordInfoDialog'

type ExplainedTextProps = Omit<ComponentProps<typeof InteractivePlusText>, 'selectedIndex' | 'onLongPress'> & {
  /** Gets what ends with the explanation. */
  onExplain?: (explanation: Promise<void>) => void
}

/** A text of which every word is explained when it is pressed long; it is marked meanwhile. */
export function ExplainedText({ onExplain, ...text }: ExplainedTextProps) {
  const showWordInfoDialog = useWordInfoDialog()
  const [explained, setExplained] = useState<number>()
  const explain = async (word: string, index: number) => {
    setExplained(index)
    const explanation = showWordInfoDialog(word)
    onExplain?.(explanation)
    await explanation
    setExplained(undefined)
  }
  return (
    <InteractivePlusText {...text} selectedIndex={explained} onLongPress={(word, index) => void explain(word, index)} />
  )
}
