import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { initWasm, Resvg } from '@resvg/resvg-wasm'
import { type Cover, drawCover } from '../libraries/drawCover'

/** Of what chats and search engines show beside a link. */
const size = { width: 1200, height: 630 }

const pictures = new Map<string, Promise<Uint8Array<ArrayBuffer>>>()
let isReady: Promise<void> | undefined

async function draw(cover: Cover): Promise<Uint8Array<ArrayBuffer>> {
  isReady ??= readFile(createRequire(import.meta.url).resolve('@resvg/resvg-wasm/index_bg.wasm')).then(initWasm)
  await isReady
  const drawing = drawCover(cover, (300 * size.height) / size.width)
  return new Uint8Array(new Resvg(drawing, { fitTo: { mode: 'width', value: size.width } }).render().asPng())
}

/** A cover as PNG, since they show no other drawings. */
export function drawPicture(cover: Cover): Promise<Uint8Array<ArrayBuffer>> {
  const key = `${cover.picture} ${cover.colors}`
  const picture = pictures.get(key) ?? draw(cover)
  pictures.set(key, picture)
  return picture
}
