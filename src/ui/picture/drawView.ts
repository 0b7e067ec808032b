const svgNames = 'http://www.w3.org/2000/svg'

/**
 * A view as a PNG, larger than on the screen and as sharp. The browser draws it once more, with the style sheets of the page:
 * so they may not depend on what lies around the view. Pictures in it need `crossOrigin` when they come from elsewhere;
 * signs must be SVGs, since the icon fonts aren't there.
 */
export async function drawView(view: HTMLElement, scale: number): Promise<Blob> {
  await Promise.all(Array.from(view.querySelectorAll('img'), (image) => image.decode().catch(() => {})))
  const { width, height } = view.getBoundingClientRect()
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)

  const picture = new Image()
  // The address of a blob would taint the canvas.
  picture.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(writeSvg(view, scale))}`
  await picture.decode()
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const file = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve))
  canvas.width = 0 // frees its memory at once
  if (!file) throw new Error(`No picture of ${width} × ${height}, ${scale} times as large`)
  return file
}

/** A document with nothing but the view. The style sheets take its root for that of the page. */
function writeSvg(view: HTMLElement, scale: number): string {
  const { width, height } = view.getBoundingClientRect()
  const { lang, dir, dataset } = document.documentElement
  const svg = document.createElementNS(svgNames, 'svg')
  const isDark = matchMedia('(prefers-color-scheme: dark)').matches
  const size = { width: width * scale, height: height * scale, viewBox: `0 0 ${width} ${height}` }
  for (const [name, value] of Object.entries({
    ...size,
    lang,
    dir,
    'data-theme': dataset.theme ?? (isDark ? 'dark' : 'light'),
    style: 'background: none',
  }))
    svg.setAttribute(name, `${value}`)

  const style = document.createElementNS(svgNames, 'style')
  style.textContent = Array.from(document.styleSheets)
    .flatMap(({ cssRules }) => Array.from(cssRules, ({ cssText }) => cssText))
    .join('\n')
  const place = document.createElementNS(svgNames, 'foreignObject')
  place.setAttribute('width', '100%')
  place.setAttribute('height', '100%')
  place.append(copy(view, scale))
  svg.append(style, place)
  return new XMLSerializer().serializeToString(svg)
}

/** With its pictures written into it, since such a document can't load any. */
function copy(view: HTMLElement, scale: number): Node {
  const clone = view.cloneNode(true) as HTMLElement
  const images = view.querySelectorAll('img')
  clone.querySelectorAll('img').forEach((image, index) => {
    const original = images[index]
    if (original) image.src = readImage(original, scale)
  })
  return clone
}

/** No larger than it will be seen. */
function readImage(image: HTMLImageElement, scale: number): string {
  const { naturalWidth, naturalHeight, clientWidth, clientHeight } = image
  const factor = Math.min(1, scale * Math.max(clientWidth / naturalWidth, clientHeight / naturalHeight))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(naturalWidth * factor) || 1
  canvas.height = Math.round(naturalHeight * factor) || 1
  canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL()
}
