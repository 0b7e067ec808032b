/** What is in the middle of a cover, within 120 × 120, white and half white. */
const pictures = {
  kite: '<path d="M64 8 104 52 52 96 20 40z"/><path class="soft" d="m64 8-12 88M20 40l84 12"/><path class="line" d="M52 96c-18 6-6 14-24 18"/>',
  pot: '<path d="M22 52h76v34a18 18 0 0 1-18 18H40a18 18 0 0 1-18-18z"/><path class="half" d="M10 52h100v10H10z"/><path class="line" d="M44 40c-8-10 8-14 0-26M68 40c-8-10 8-14 0-26"/>',
  train:
    '<path d="M28 26a14 14 0 0 1 14-14h36a14 14 0 0 1 14 14v52a12 12 0 0 1-12 12H40a12 12 0 0 1-12-12z"/><path class="hole" d="M38 28h44v26H38z"/><circle class="hole" cx="44" cy="74" r="6"/><circle class="hole" cx="76" cy="74" r="6"/><path class="line" d="m38 96-12 14M82 96l12 14M34 104h52"/>',
  flask:
    '<path class="half" d="M48 10h24v32l28 52a10 10 0 0 1-9 14H29a10 10 0 0 1-9-14l28-52z"/><path d="M36 66h48l16 28a10 10 0 0 1-9 14H29a10 10 0 0 1-9-14z"/><circle class="hole" cx="52" cy="86" r="6"/><circle class="hole" cx="72" cy="78" r="4"/>',
  tree: '<circle cx="60" cy="42" r="32"/><circle class="half" cx="34" cy="58" r="22"/><circle class="half" cx="86" cy="58" r="22"/><path d="M54 66h12v44H54z"/>',
  lens: '<circle class="half" cx="52" cy="50" r="34"/><circle class="line" cx="52" cy="50" r="34"/><path class="line" style="stroke-width:12" d="m80 78 26 26"/><path class="line" d="M34 46a20 20 0 0 1 16-16"/>',
  case: '<path d="M12 42h96v54a10 10 0 0 1-10 10H22a10 10 0 0 1-10-10z"/><path class="line" d="M42 40V28a8 8 0 0 1 8-8h20a8 8 0 0 1 8 8v12"/><path class="hole" d="M52 62h16v14H52zM12 66h34v4H12zM74 66h34v4H74z"/>',
  letter: '<path class="half" d="M8 32h104v64H8z"/><path d="M8 32h104L60 74z"/>',
  talk: '<path d="M10 20h66a10 10 0 0 1 10 10v26a10 10 0 0 1-10 10H42L24 82V66H10a8 8 0 0 1-8-8V28a8 8 0 0 1 8-8z"/><path class="half" d="M92 44h16a8 8 0 0 1 8 8v30a8 8 0 0 1-8 8h-8v14L84 90H58a8 8 0 0 1-8-8v-8h30a12 12 0 0 0 12-12z"/>',
  book: '<path d="M60 30C46 18 26 16 8 20v72c18-4 38-2 52 10z"/><path class="half" d="M60 30c14-12 34-14 52-10v72c-18-4-38-2-52 10z"/>',
  clock: '<circle cx="60" cy="60" r="46"/><path class="mark" d="M60 32v28l18 12"/>',
  heart:
    '<path d="M60 106S10 76 10 42a26 26 0 0 1 50-10 26 26 0 0 1 50 10c0 34-50 64-50 64z"/><path class="mark" d="M22 60h22l8-16 12 30 8-14h26"/>',
  moon: '<path d="M78 96A46 46 0 1 1 56 12a38 38 0 0 0 22 84z"/><circle class="half" cx="92" cy="28" r="5"/><circle class="half" cx="104" cy="56" r="3"/><circle class="half" cx="82" cy="48" r="3"/>',
  umbrella:
    '<path d="M60 18a50 50 0 0 1 50 48c-8-8-18-8-25 0-7-8-17-8-25 0-8-8-18-8-25 0-7-8-17-8-25 0a50 50 0 0 1 50-48z"/><path class="line" d="M60 66v32a9 9 0 0 1-18 0M60 18v-8"/>',
  sun: '<circle cx="60" cy="60" r="28"/><path class="line" d="M60 8v12M60 100v12M8 60h12M100 60h12M23 23l9 9M88 88l9 9M23 97l9-9M88 32l9-9"/>',
  hills:
    '<circle class="half" cx="86" cy="32" r="14"/><path class="half" d="m44 100 36-52 38 52z"/><path d="m2 100 42-68 42 68z"/>',
  waves:
    '<path class="half" d="M4 36c14-14 28-14 42 0s28 14 42 0 20-12 28-6v70H4z"/><path d="M4 66c14-14 28-14 42 0s28 14 42 0 20-12 28-6v44H4z"/>',
  page: '<path class="half" d="M26 14h56l20 20v72H26z"/><path d="M18 6h56l20 20v72H18z"/><path class="mark" d="M34 38h44M34 54h44M34 70h24"/>',
  lock: '<path class="line" d="M38 54V38a22 22 0 0 1 44 0v16"/><path d="M24 52h72v44a10 10 0 0 1-10 10H34a10 10 0 0 1-10-10z"/><path class="mark" d="M60 72v14"/>',
  cap: '<path d="M60 20 114 46 60 72 6 46z"/><path class="half" d="M30 64v24c0 8 14 14 30 14s30-6 30-14V64L60 78z"/><path class="line" d="M106 50v34"/>',
  globe:
    '<circle cx="60" cy="60" r="48"/><path class="mark" d="M12 60h96M60 12c-28 28-28 68 0 96M60 12c28 28 28 68 0 96M20 34c24 14 56 14 80 0M20 86c24-14 56-14 80 0"/>',
  paw: '<path d="M60 58c16 0 30 18 30 32 0 12-14 16-30 12-16 4-30 0-30-12 0-14 14-32 30-32z"/><ellipse class="half" cx="22" cy="56" rx="11" ry="14"/><ellipse class="half" cx="46" cy="30" rx="11" ry="15"/><ellipse class="half" cx="74" cy="30" rx="11" ry="15"/><ellipse class="half" cx="98" cy="56" rx="11" ry="14"/>',
  robot:
    '<path d="M22 42a12 12 0 0 1 12-12h52a12 12 0 0 1 12 12v32a12 12 0 0 1-12 12H34a12 12 0 0 1-12-12z"/><circle class="hole" cx="45" cy="52" r="7"/><circle class="hole" cx="75" cy="52" r="7"/><path class="mark" d="M48 71h24"/><path class="line" d="M60 28V12M10 50v16M110 50v16"/><path class="half" d="M38 92h44v16H38z"/>',
  house:
    '<path d="M60 12 114 58H6z"/><path class="half" d="M20 58h80v48H20z"/><path class="hole" d="M50 74h20v32H50z"/>',
  eye: '<path d="M4 60c16-26 34-38 56-38s40 12 56 38c-16 26-34 38-56 38S20 86 4 60z"/><circle class="hole" cx="60" cy="60" r="20"/><circle cx="67" cy="53" r="6"/>',
  star: '<path d="m60 8 15 34 37 4-28 25 8 37-32-19-32 19 8-37L8 46l37-4z"/>',
} as const

/**
 * What drawCover needs to know of one cover; the rest is the same for all. It draws on a ground of
 * 300 × 210 units, at two pixels for each, and puts the picture from 90 to 210 across and from 45
 * to 165 down, which is the middle. A smaller height cuts as much from the top as from the bottom:
 * 150 gives an image of 600 × 300 that shows the units from 30 to 180. Below 120 the picture
 * itself would be cut, and above 210 there would be bare strips, since the ground ends there.
 */
export interface Cover {
  /**
   * The name of a drawing in pictures, so a name that isn't there doesn't compile, and one that is
   * renamed there has to be renamed in each cover that uses it. Shapes without a class are white,
   * as their group is; "half" lets the ground shine through, and "line" is a white stroke. "hole",
   * "mark" and "soft" take the dark color, which makes them visible on top of white: the hands of
   * the clock are a "mark" on its white disc. They have to come after the shape they lie on,
   * because SVG paints in the order of the markup.
   */
  readonly picture: keyof typeof pictures
  /**
   * The light one first, then the dark one. The type can't tell them apart, so a swapped pair
   * compiles. The ground runs from the first at the top left to the second at the bottom right.
   * The second also draws the details within the white shapes, such as the windows of the train,
   * and these would fade if it were pale. Both are written as they stand into the gradient, and
   * the second into the style as well, so each has to be a color as CSS writes it, like "#fff".
   */
  readonly colors: readonly [string, string]
}

/** The cover of a published library. Other places take less of its height. */
export const drawCover = ({ picture, colors: [light, dark] }: Cover, height = 210): string => `\
<svg xmlns="http://www.w3.org/2000/svg" width="600" height="${2 * height}" viewBox="0 ${(210 - height) / 2} 300 ${height}">
<defs><linearGradient id="ground" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient></defs>
<style>.half{opacity:.55}.soft,.line,.mark{fill:none;stroke:#fff;stroke-width:6;stroke-linecap:round;stroke-linejoin:round}
.soft,.mark{stroke:${dark};stroke-width:5}.soft{opacity:.5;stroke-width:3}.hole{fill:${dark}}</style>
<path fill="url(#ground)" d="M0 0h300v210H0z"/>
<g fill="#fff" opacity=".12"><circle cx="30" cy="200" r="90"/><circle cx="270" cy="20" r="70"/></g>
<g fill="#fff" transform="translate(90 45)">${pictures[picture]}</g>
</svg>
`
