interface Limits {
  readonly width: number
  readonly height: number
  /** From 0 to 1. */
  readonly quality: number
  /** A smaller picture grows up to these limits: its letters are read better. */
  readonly isEnlarged?: boolean
}

/** A photo made small enough to send: upright, whole, as JPEG. Fails for what is no picture. */
export async function shrinkImage(file: File, { width, height, quality, isEnlarged = false }: Limits): Promise<File> {
  const photo = await createImageBitmap(file) // turned as the camera was held
  const factor = Math.min(isEnlarged ? 2 : 1, width / photo.width, height / photo.height)
  const canvas = new OffscreenCanvas(Math.round(photo.width * factor) || 1, Math.round(photo.height * factor) || 1)
  const brush = canvas.getContext('2d')
  if (!brush) throw new Error('There is no room for a picture')
  brush.fillStyle = 'white' // JPEG knows no transparency and would show black
  brush.fillRect(0, 0, canvas.width, canvas.height)
  brush.imageSmoothingQuality = 'high' // the default makes stripes of fine lines
  brush.drawImage(photo, 0, 0, canvas.width, canvas.height)
  photo.close()
  const small = await canvas.convertToBlob({ type: 'image/jpeg', quality })
  return new File([small], file.name.replace(/(\.\w+)?$/, '.jpg'), { type: small.type })
}
