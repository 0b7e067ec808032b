/** `element.animate` for those who like motion; nothing for learners who have told their system that they don't. */
export function animate(element: Element, ...motion: Parameters<Element['animate']>): Animation | null {
  return matchMedia('(prefers-reduced-motion: reduce)').matches ? null : element.animate(...motion)
}
