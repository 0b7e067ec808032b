const pixels = 480
const pauseMs = 100

export interface QrScan {
  /** Not every camera has one. */
  readonly hasTorch: boolean
  torch(isOn: boolean): Promise<void>
  stop(): void
}

/**
 * Shows what the camera at the back sees, and tells of the codes in the middle of it. Fails when there is no camera, or the
 * learner doesn't allow it.
 *
 * @param video shows the picture so that it covers its place.
 * @param getSide how much of it is looked at, in pixels of the page.
 */
export async function scanQrCodes(
  video: HTMLVideoElement,
  getSide: () => number,
  found: (text: string) => void,
): Promise<QrScan> {
  const { default: decodeQR } = await import('qr/decode.js')
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', height: { ideal: 1080 } },
  })
  const tracks = stream.getVideoTracks()
  video.srcObject = stream
  await video.play().catch(() => {}) // the page may be gone by now

  const brush = new OffscreenCanvas(pixels, pixels).getContext('2d', { willReadFrequently: true })
  const read = () => {
    const { videoWidth: width, videoHeight: height } = video
    if (!brush || width === 0) return undefined
    const size = getSide() * Math.min(width / video.clientWidth, height / video.clientHeight)
    brush.drawImage(video, (width - size) / 2, (height - size) / 2, size, size, 0, 0, pixels, pixels)
    try {
      return decodeQR(brush.getImageData(0, 0, pixels, pixels))
    } catch {
      return undefined // no code in this picture
    }
  }
  const timer = setInterval(() => {
    const text = read()
    if (text) found(text)
  }, pauseMs)

  return {
    hasTorch: tracks.some((track) => 'torch' in (track.getCapabilities?.() ?? {})),
    async torch(isOn) {
      const torch = { torch: isOn } as MediaTrackConstraintSet // missing in the types
      for (const track of tracks) await track.applyConstraints({ advanced: [torch] })
    },
    stop() {
      clearInterval(timer)
      for (const track of tracks) track.stop()
    },
  }
}
