import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { afterDrawing, useService, useServices, useStore } from '#/base/react'
import type { Article } from '#/model/articles/Article'
import { Device } from '#/platform/Device'
import { waitForNetwork } from '#/platform/waitForNetwork'
import { Transcript } from './Transcript'

/** The sentences of an article. What a tunnel has kept back comes after it. */
export function useTranscript(article: Article): Transcript {
  const services = useServices()
  const device = useService(Device)
  const clock = useService(Clock)
  const [transcript] = useState(() => Transcript.open(services, article))
  const hasFailed = useStore(transcript, ({ status }) => status === 'failed')
  useEffect(() => {
    const follow = () => void transcript.follow(article)
    const { status, article: before } = transcript.state
    return status === 'ready' && !before ? afterDrawing(follow) : follow() // the text was at hand
  }, [transcript, article])
  useEffect(() => {
    if (!hasFailed) return
    const life = new AbortController()
    const { signal } = life
    const retry = async () => {
      for (;;) {
        await waitForNetwork(device, clock, signal)
        if (signal.aborted) return
        await transcript.load(article)
      }
    }
    void retry()
    return () => life.abort()
  }, [transcript, article, hasFailed, device, clock])
  return transcript
}
