/** 1 where lines run from left to right, -1 where they run back. Older browsers know no `:dir()`. */
export const lineDirection = (element: Element): 1 | -1 => (getComputedStyle(element).direction === 'rtl' ? -1 : 1)
