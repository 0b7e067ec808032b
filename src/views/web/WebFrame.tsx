import { useEffect, useRef } from 'react'
import { optional, string, unknown } from 'valibot'
import { useLatest, useService } from '#/base/react'
import { read, record } from '#/base/schema'
import type { Caller } from '#/model/links/JsApi'
import { type WebPageSource, WebPages } from '#/model/links/WebPages'
import styles from './WebFrame.module.css'

const callSchema = record({ method: string(), argument: optional(unknown()), key: optional(string()) })

interface WebFrameProps {
  source: WebPageSource
  /** What a screen reader says. */
  title: string
  onLoad: () => void
  /** A script of the page asks for something; pages talk through `public/assets/web/bridge.js`. */
  onCall: (method: string, argument: unknown, caller: Caller) => Promise<unknown>
}

/** A web page within a page of the app, which it reaches by messages alone. */
export function WebFrame({ source, title, onLoad, onCall }: WebFrameProps) {
  const pages = useService(WebPages)
  const frame = useRef<HTMLIFrameElement>(null)
  const latest = useLatest(onCall)

  useEffect(() => {
    const receive = ({ data, origin, ports: [port], source: sender }: MessageEvent) => {
      if (!port || !sender || sender !== frame.current?.contentWindow) return
      const answer = async (data: unknown) => {
        const call = read(callSchema, data)
        if (!call.ok) return
        const { method, argument, key } = call.value
        // The port ends with the document that asked: a page that has taken its place gets nothing.
        port.postMessage(await latest.current(method, argument, pages.identify(origin, key, source)))
      }
      // What a page says as it goes comes without a window, so that only its port tells who it was.
      port.onmessage = ({ data }) => void answer(data)
      void answer(data)
    }
    window.addEventListener('message', receive)
    return () => window.removeEventListener('message', receive)
  }, [pages, source, latest])

  return (
    <iframe
      ref={frame}
      src={source.src}
      sandbox={source.sandbox}
      title={title}
      className={styles.frame}
      onLoad={onLoad}
    />
  )
}
