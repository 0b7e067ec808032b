/*
 * Shows the camera's picture with a square window, reads codes in it and opens those that are
 * links of the app. Scanning runs only while the app is in sight and the camera hasn't failed; a
 * change of either ends the running scan, and retrying begins a new one. The scan's callbacks
 * reach the window's size and the handler through refs, so neither a resize nor a redraw restarts
 * the camera. Other codes bring a notice, held back for a while if they repeat.
 */
import { useEffect, useRef, useState } from 'react'
import { logHandle } from '#/base/log'
import { useLatest, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { Device } from '#/platform/Device'
import { type QrScan, scanQrCodes } from '#/platform/scanQrCodes'
import { IconButton } from '#/ui/controls'
import { LineIcon } from '#/ui/icon'
import { FailedView } from '#/ui/loading'
import { Navigator, useIsOnTop } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { getWindowSide } from './getWindowSide'
import styles from './QrScannerPage.module.css'

const flash = 'M13 2.5 5 13.5h6l-1 8 8-11h-6z'
/**
 * The same bolt with a stroke across it, for when the light is off.
 */
const noFlash = `${flash}M4 4l16 16`
/** A foreign code that stays in sight is told of once in so long. */
const patienceMs = 3000

/** Reads the app's own links from codes that the camera sees, and opens them. */
export function QrScannerPage() {
  const sprintf = useSprintf()
  const device = useService(Device)
  const links = useService(DeepLinkService)
  const navigator = useService(Navigator)
  const { showToast } = useService(Toasts)
  const place = useRef<HTMLDivElement>(null)
  const video = useRef<HTMLVideoElement>(null)
  // Stays 0 until the observer has measured the place for the first time.
  const [side, setSide] = useState(0)
  const [scan, setScan] = useState<QrScan>()
  const [hasLight, setLight] = useState(false)
  const [isSeen, setSeen] = useState(true)
  const [isFailed, setFailed] = useState(false)
  // The last foreign code and when it was told of. A ref will do, as nothing drawn depends on it.
  const refused = useRef({ text: '', atMs: 0 })
  const isOnTop = useIsOnTop()

  const open = useLatest((text: string) => {
    if (!isOnTop()) return // the same code is in the next picture, too
    if (links.isAppLink(text)) {
      // The scanner leaves first, so that the pop takes away this page and not one that the link
      // opens.
      navigator.pop()
      return links.handleDeepLink(text)
    }
    const nowMs = performance.now()
    // Told at 10000, the same code is silent at 12500 and told again after 13000. Silent sightings
    // don't renew the time, and a different code is told of at once.
    if (refused.current.text === text && nowMs - refused.current.atMs <= patienceMs) return
    refused.current = { text, atMs: nowMs }
    showToast(sprintf('Unrecognized QR code'))
  })
  useEffect(() => device.onState((state) => setSeen(state === 'resumed')), [device])
  useEffect(() => {
    const frame = place.current
    if (!frame) return
    const observer = new ResizeObserver(() => setSide(getWindowSide(frame.clientWidth, frame.clientHeight)))
    observer.observe(frame)
    return () => observer.disconnect()
  }, [])
  const latestSide = useLatest(side)
  useEffect(() => {
    if (!isSeen || isFailed || !video.current) return
    // The camera may take longer to start than this effect lasts. A late result must then not
    // reach the state.
    let isOver = false
    const starting = scanQrCodes(
      video.current,
      () => latestSide.current,
      (text) => open.current(text),
    )
    starting.then(
      (scan) => !isOver && setScan(scan),
      (exception) => {
        logHandle(exception, 'The camera can’t be used')
        if (!isOver) setFailed(true)
      },
    )
    // Stopping goes through the promise, so a scan that is still starting is stopped as soon as it
    // is there. A failed start has nothing to stop and is already logged above, hence the empty
    // handler.
    return () => {
      isOver = true
      setScan(undefined)
      setLight(false)
      starting.then(
        (scan) => scan.stop(),
        () => {},
      )
    }
  }, [isSeen, isFailed, latestSide, open])

  // The button changes at once, and goes back if the camera refuses.
  const toggleLight = () => {
    setLight(!hasLight)
    scan?.torch(!hasLight).catch(() => setLight(hasLight))
  }
  return (
    <BasePage
      title={sprintf('Scan QR Code')}
      leading={<BackIconPanel />}
      decoration="right"
      actions={
        scan?.hasTorch && (
          <IconButton label={sprintf('Torch')} aria-pressed={hasLight} onClick={toggleLight}>
            <LineIcon path={hasLight ? flash : noFlash} size={22} />
          </IconButton>
        )
      }
    >
      {isFailed ? (
        <FailedView
          text={sprintf('The camera can’t be used')}
          hint={sprintf('Allow it in the settings of the browser, and try again.')}
          onRetry={() => setFailed(false)}
        />
      ) : (
        <div ref={place} className={styles.place}>
          <video ref={video} className={styles.video} muted playsInline />
          <div className={styles.window} style={{ inlineSize: side, blockSize: side }} />
        </div>
      )}
    </BasePage>
  )
}
