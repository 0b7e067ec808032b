import { addFunctions } from '#/base/olderBrowsers'

/**
 * Chromium 111, from the spring of 2023, is the oldest that runs the app: it can't store the databases much earlier, and mixes
 * no colours. What the app takes from newer ones is added here. The compiler knows nothing of what languages got later
 * (`lib` in `tsconfig.json`), and the build rewrites newer syntax and styles (`target` in `vite.config.ts`).
 */
export async function teachOlderBrowsers() {
  addFunctions()
  if (!CSS.supports('selector(:dir(rtl))')) document.documentElement.dataset.lacksDir = '' // see scripts/olderDirections.ts
  if (!CSS.supports('anchor-name: --a')) layOverPlaces()
  if (!CSS.supports('color: light-dark(red, red)')) await addColours()
}

/** The palette twice, for browsers that can't choose between two colours. */
async function addColours() {
  const { default: palette } = await import('#/ui/theme/palette.css?raw')
  const [, colours = ''] = /:root \{([^}]*)/.exec(palette) ?? []
  const choose = (place: '$1' | '$2') => colours.replace(/light-dark\(([^,]+), ([^)]+)\)/g, place)
  const sheet = document.createElement('style')
  sheet.textContent = `
    :root { ${choose('$1')} }
    @media (prefers-color-scheme: dark) { :root:where(:not([data-theme])) { ${choose('$2')} } }
    :root:where([data-theme="dark"]) { ${choose('$2')} }`
  document.head.append(sheet)
}

/** Films lie over the places that pages have for them (`ui/visual`). */
function layOverPlaces() {
  const places = new Map<string, Element>()
  for (const element of document.querySelectorAll<HTMLElement>('[style*="--anchor"], [data-lasting]')) {
    const anchor = element.style.getPropertyValue('--anchor')
    const place = places.get(anchor)
    if (!place && !element.dataset.lasting) {
      places.set(anchor, element)
      continue
    }
    const isSeen = place && !element.dataset.covered
    const { left, top, width, height } = isSeen ? place.getBoundingClientRect() : new DOMRect(0, 0, 1, 1)
    Object.assign(element.style, { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` })
  }
  requestAnimationFrame(layOverPlaces)
}
