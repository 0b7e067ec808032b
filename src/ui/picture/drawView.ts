const svgNames = 'http://www.w3.org/2000/svg'

/**
 * A view as a PNG, larger than on the screen and as sharp. The browser draws it once more, with the style sheets of the page:
 * so they may not depend on what lies around the view. Signs in it must be SVGs, since the icon fonts aren't there.
 */
export async function drawView(view: HTMLElement, scale: number): Promise<Blob> {
  const { width, height } = view.getBoundingClientRect()
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) }
  const svg = writeSvg(await copy(view, scale), { ...size, viewBox: `0 0 ${width} ${height}` })
  const picture = new Image()
  picture.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}` // the address of a blob would taint the canvas
  await picture.decode()

  const canvas = Object.assign(document.createElement('canvas'), size)
  canvas.getContext('2d')?.drawImage(picture, 0, 0, size.width, size.height)
  const file = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve))
  canvas.width = 0 // frees its memory at once
  if (!file) throw new Error(`No picture of ${size.width} × ${size.height}`)
  return file
}

/** A document with nothing but the view. The style sheets take its root for that of the page. */
function writeSvg(view: HTMLElement, size: Readonly<Record<string, string | number>>): string {
  const { lang, dir, dataset } = document.documentElement
  const svg = document.createElementNS(svgNames, 'svg')
  for (const [name, value] of Object.entries(size)) svg.setAttribute(name, `${value}`)
  svg.dataset.theme = dataset.theme ?? (matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light')
  svg.style.background = 'none'

  const style = document.createElementNS(svgNames, 'style')
  style.textContent = Array.from(document.styleSheets, readRules).join('\n')
  const place = document.createElementNS(svgNames, 'foreignObject')
  place.setAttribute('width', '100%')
  place.setAttribute('height', '100%')
  const page = Object.assign(document.createElement('div'), { lang, dir }) // an SVG itself has neither
  page.append(view)
  place.append(page)
  svg.append(style, place)
  // Texts from documents may hold signs that no SVG allows.
  return new XMLSerializer()
    .serializeToString(svg)
    .replace(/[^\P{Cc}\t\n\r]/gu, '')
    .toWellFormed()
}

function readRules(sheet: CSSStyleSheet): string {
  try {
    return Array.from(sheet.cssRules, ({ cssText }) => cssText).join('\n')
  } catch {
    return '' // a browser's translator has put in its own, which nobody may read
  }
}

/** With its pictures written into it, since such a document can't load any. */
async function copy(view: HTMLElement, scale: number): Promise<HTMLElement> {
  const clone = view.cloneNode(true) as HTMLElement
  const copies = clone.querySelectorAll('img')
  await Promise.all(
    Array.from(view.querySelectorAll('img'), async (image, index) => {
      const data = await readImage(image, scale).catch(() => '') // its host lets nobody read it
      copies[index]?.setAttribute('src', data)
    }),
  )
  return clone
}

/** No larger than it will be seen. */
async function readImage({ src, clientWidth, clientHeight }: HTMLImageElement, scale: number): Promise<string> {
  const image = Object.assign(new Image(), { crossOrigin: 'anonymous', src })
  await image.decode()
  const { naturalWidth, naturalHeight } = image
  const factor = Math.min(1, scale * Math.max(clientWidth / naturalWidth, clientHeight / naturalHeight))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(naturalWidth * factor) || 1
  canvas.height = Math.round(naturalHeight * factor) || 1
  canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL()
}
