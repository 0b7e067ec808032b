/*
 * Finds the largest font size at which a text still fits its paragraph, by trying sizes on the
 * real element. A layout effect starts the search, and a `ResizeObserver` repeats it when the
 * width changes. The search writes trial sizes to the element, so its caller has to set the result
 * afterwards.
 */
import { useLayoutEffect, useRef } from 'react'
import { log } from '#/base/log'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './AutoSizeText.module.css'

interface AutoSizeTextProps {
  text: string
  /** Tried first; a long text shrinks from here, down to 16. In pixels at the phone's normal text size. */
  maxFontSize: number
  className?: string
}

/**
 * Goes to the log alone; what fits is decided by the height that the styles give the paragraph.
 */
const maxLines = 5
const minFontSize = 16
const toRem = (pixels: number) => `${pixels / 16}rem`

/** A text as large as five lines allow, for headwords that may be whole sentences. */
export function AutoSizeText({ text, maxFontSize, className = '' }: AutoSizeTextProps) {
  const view = useRef<HTMLSpanElement>(null)

  useLayoutEffect(() => {
    const paragraph = view.current
    if (!paragraph || maxFontSize <= minFontSize) return
    // Starts again at 0 with each new text or limit, so these are measured even at an unchanged
    // width.
    let width = 0
    const resize = () => {
      // A new font size can change the height and wake the observer again; comparing widths ends
      // that circle.
      if (paragraph.clientWidth === width) return
      width = paragraph.clientWidth
      paragraph.style.fontSize = toRem(calculateFontSize(paragraph, text, maxFontSize))
    }
    resize()
    const observer = new ResizeObserver(resize)
    observer.observe(paragraph)
    return () => observer.disconnect()
  }, [text, maxFontSize])

  return (
    <span
      ref={view}
      className={`${CommonStyle.clamped} ${styles.text} ${className}`}
      style={{ fontSize: toRem(minFontSize) }}
    >
      <bdi>{text}</bdi>
    </span>
  )
}

function calculateFontSize(paragraph: HTMLElement, text: string, maxFontSize: number): number {
  const quoted = text.length > 50 ? `${text.slice(0, 50)}...` : text
  log('AutoSizeText 开始计算字体大小:')
  log(`  文本: "${quoted}"`)
  log(`  最大宽度: ${paragraph.clientWidth}, 最大行数: ${maxLines}`)
  log(`  字体大小范围: ${minFontSize.toFixed(1)} ~ ${maxFontSize}`)

  const fits = (fontSize: number) => {
    paragraph.style.fontSize = toRem(fontSize)
    return paragraph.scrollHeight <= paragraph.clientHeight
  }
  let low = minFontSize
  let high = maxFontSize
  // From 16 to 32 the gap halves five times, to 0.5. If every trial fits (24, 28, 30, 31, 31.5),
  // the result is 31.5; if none does, it stays 16, which is not itself tried.
  while (high - low > 0.5) {
    const middle = (low + high) / 2
    if (fits(middle)) low = middle
    else high = middle
  }
  log(`  ✓ 计算完成，最终字体大小: ${low.toFixed(1)}`)
  return low
}
