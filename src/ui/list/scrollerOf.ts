/** The nearest view around this one that scrolls up and down. */
export function scrollerOf(element: Element): HTMLElement {
  for (let view = element.parentElement; view; view = view.parentElement)
    if (/auto|scroll/.test(getComputedStyle(view).overflowY)) return view
  return document.documentElement
}
