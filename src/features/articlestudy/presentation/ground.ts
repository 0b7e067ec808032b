import type { CSSProperties } from 'react'
import { useService, useStore } from '#/base/react'
import { RecordingUiModeSettings } from './RecordingUiModeSettings'

/** 0xAARRGGBB as the browser writes it. */
export function toCssColour(argb: number): string {
  const hex = argb.toString(16).padStart(8, '0')
  return `#${hex.slice(2)}${hex.slice(0, 2)}`
}

/** As the eye weighs red, green and blue. */
const isDarkColour = (argb: number) =>
  0.299 * ((argb >> 16) & 255) + 0.587 * ((argb >> 8) & 255) + 0.114 * (argb & 255) < 128

/** The colour on which the article stands, and text that can be read on it, whatever the theme. */
export function useGround(): CSSProperties | undefined {
  const { isEnabled, config } = useStore(useService(RecordingUiModeSettings), (state) => state)
  if (!isEnabled) return undefined
  return {
    '--surface': toCssColour(config.backgroundColor),
    colorScheme: isDarkColour(config.backgroundColor) ? 'dark' : 'light',
  } as CSSProperties
}
