/**
 * Whether a pull downwards belongs to what lies under the finger rather than to the sheet: a scroller that can still go
 * up, or one that keeps its pull to itself (`overscroll-behavior-y: none`), as wheels do, or a view that takes every
 * movement (`touch-action: none`), as a row in hand does.
 */
export function keepsPull(event: Event, sheet: Element): boolean {
  const target = event.target
  if (!(target instanceof Element) || !sheet.contains(target)) return true // beside the sheet
  if (target.closest('[data-pull]')) return false // the sheet's own head
  if ('pointerType' in event && event.pointerType === 'mouse') return true // it marks text

  for (let element: Element | null = target; element; element = element === sheet ? null : element.parentElement) {
    const { overscrollBehaviorY, touchAction } = getComputedStyle(element)
    if (element.scrollTop > 0 || overscrollBehaviorY === 'none' || touchAction === 'none') return true
  }
  return false
}
