/*
 * Shows the app's scanner a film in place of a camera. While the module loads, photograph draws
 * each code as a JPEG and the frames are written to a temporary file. The launch options name that
 * file, so it has to exist before the browser starts. The second test needs no film, as it makes
 * the request for the camera fail.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import jpeg from 'jpeg-js'
import encodeQR from 'qr'
import { findBrowser } from '../scripts/browser.mjs'
import { checkAccessibility, expect, test } from './fixture'

const [width, height, dot] = [640, 480, 4]

/** What a camera sees that looks at a code. */
function photograph(text: string): Buffer {
  const code = encodeQR(text, 'raw', { border: 4 })
  // Every byte starts at 255, an opaque white picture. Dark dots later set only three of the four
  // bytes to 0, so the alpha stays full.
  const data = Buffer.alloc(width * height * 4, 255)
  // Centres the code: one of 33 modules with its border takes 132 pixels, which leaves 254 on the
  // left and 174 above.
  const [left, top] = [width, height].map((length) => Math.floor((length - code.length * dot) / 2)) as [number, number]
  for (let y = 0; y < code.length * dot; y++)
    for (let x = 0; x < code.length * dot; x++)
      if (code[Math.floor(y / dot)]?.[Math.floor(x / dot)])
        data.fill(0, ((top + y) * width + left + x) * 4, ((top + y) * width + left + x) * 4 + 3)
  return jpeg.encode({ width, height, data }, 90).data
}

// Each process that reads this file needs its own, since the browser's settings name it.
const folder = mkdtempSync(join(tmpdir(), 'camera-'))
process.once('exit', () => rmSync(folder, { recursive: true, force: true }))
const film = join(folder, 'codes.mjpeg')
/**
 * Motion JPEG is simply one JPEG after another. The foreign code fills the first 90 frames and the
 * app's own the next 90, in the order the test expects.
 */
const frames = ['https://foreign.test/', 'tavrino://about'].flatMap((text) => Array(90).fill(photograph(text)))
writeFileSync(film, Buffer.concat(frames))

test.use({
  launchOptions: {
    executablePath: findBrowser(),
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      `--use-file-for-fake-video-capture=${film}`,
    ],
  },
})

test('the camera sees a foreign code, which is said, and then one of the app, whose page opens', async ({
  page,
  shownTexts,
}) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'More', exact: true }).first().click()
  await page.getByRole('menuitem', { name: 'Scan' }).click()
  await expect(page.getByRole('heading', { name: 'Scan QR Code' })).toBeVisible()
  await expect.poll(() => shownTexts).toContain('Unrecognized QR code')
  await expect(page.getByRole('heading', { name: 'About' })).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/home$/)
})

test('a camera that is refused is said', async ({ page }) => {
  await page.addInitScript(() => {
    navigator.mediaDevices.getUserMedia = async () => {
      throw new DOMException('', 'NotAllowedError')
    }
  })
  await page.goto('/qr-scanner')
  await expect(page.getByRole('heading', { name: 'The camera can’t be used' })).toBeVisible()
  await checkAccessibility(page)
})
