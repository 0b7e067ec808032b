/** Leaves the middle of a long text out, so that a link fits on one line. */
export const toMaskStr = (text: string): string =>
  text.length <= 21 ? text : `${text.slice(0, 15)}...${text.slice(-6)}`
