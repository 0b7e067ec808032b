/*
 * Renders a small view in the browser, draws it with drawView and reads single pixels of the PNG
 * back. Size and colours together show whether styles, theme and images made it into the picture.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { drawView } from './drawView'

async function read(picture: Blob) {
  const bitmap = await createImageBitmap(picture)
  const brush = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')
  brush?.drawImage(bitmap, 0, 0)
  // One pixel as text, red being "255,0,0,255", so that a failed comparison is easy to read.
  const at = (x: number, y: number) => Array.from(brush?.getImageData(x, y, 1, 1).data ?? []).join()
  return { size: [bitmap.width, bitmap.height], at }
}

/** Two by one pixels, red and blue. */
function makeImage() {
  const canvas = document.createElement('canvas')
  canvas.width = 2
  canvas.height = 1
  const brush = canvas.getContext('2d')
  for (const [x, color] of ['#f00', '#00f'].entries()) {
    if (brush) brush.fillStyle = color
    brush?.fillRect(x, 0, 1, 1)
  }
  return canvas.toDataURL()
}

test('a view is drawn larger with its style sheets, theme and pictures, wherever it lies', async () => {
  const style = document.createElement('style')
  style.textContent = '.sample { inline-size: 40px; background: var(--surface) } .sample img { inline-size: 40px }'
  document.head.append(style)
  document.documentElement.dataset.theme = 'dark'
  try {
    const { container } = await render(
      <div style={{ position: 'fixed', left: -1000 }}>
        <div className="sample">
          <img src={makeImage()} alt="" style={{ display: 'block', blockSize: 20, imageRendering: 'pixelated' }} />
          <img src="http://127.0.0.1:1/unreachable.png" alt="" style={{ display: 'block', blockSize: 0 }} />
          <div style={{ blockSize: 20 }}>{'<& \u0008 \ud83d'}</div>
        </div>
      </div>,
    )
    // The unreachable image, the markup signs, the control character and the half surrogate pair
    // in the view must not make this fail.
    const picture = await read(await drawView(container.querySelector('.sample') as HTMLElement, 3))
    // The view is 40 wide and 20 + 0 + 20 high, times 3.
    expect(picture.size).toEqual([120, 120])
    // Divided by 3, the points lie in the image's left half, its right half and the row of text
    // below.
    expect([picture.at(10, 30), picture.at(110, 30), picture.at(110, 110)]).toEqual([
      '255,0,0,255',
      '0,0,255,255',
      '42,43,51,255', // a card in the dark
    ])
  } finally {
    // Both belong to the whole document and would colour later tests.
    style.remove()
    delete document.documentElement.dataset.theme
  }
})
