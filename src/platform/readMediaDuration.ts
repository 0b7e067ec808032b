const patienceMs = 5000

/** How many seconds a sound or film lasts, or nothing when the browser can't tell. */
export async function readMediaDuration(file: Blob): Promise<number | undefined> {
  const media = document.createElement('video')
  const address = URL.createObjectURL(file)
  try {
    return await new Promise((resolve) => {
      media.preload = 'metadata'
      media.onloadedmetadata = () => resolve(Number.isFinite(media.duration) ? media.duration : undefined)
      media.onerror = () => resolve(undefined)
      setTimeout(resolve, patienceMs)
      media.src = address
    })
  } finally {
    media.removeAttribute('src')
    URL.revokeObjectURL(address)
  }
}
