import { Clock } from '#/base/Clock'
import { log } from '#/base/log'
import type { Services } from '#/base/Services'
import type { ChatTtsPlaybackTiming } from './ChatTtsPlaybackController'
import { MessageInfo } from './MessageInfo'

interface Trip {
  readonly clientId: string
  readonly startedAt: number
  readonly uploadMs?: number
  readonly firstTokenMs?: number
}

/** Measures for the log where the time goes between a spoken question and the first word of its answer. */
export class VoiceRoundTrip {
  static open = ({ get }: Services) => new VoiceRoundTrip(get(Clock))

  #trip: Trip | undefined

  constructor(private readonly clock: Pick<Clock, 'now'>) {}

  /** For every change of a conversation. */
  follow(messages: readonly MessageInfo[]) {
    const question = messages.find(({ messageType, messageStatus }) => {
      return messageType === 'voice' && messageStatus.startsWith('send_')
    })
    if (!question) return
    const { clientId, messageStatus } = question
    if (messageStatus === 'send_going' && this.#trip?.clientId !== clientId) {
      this.#trip = { clientId, startedAt: this.clock.now() }
      this.#log('voice_message_start', 'auto_tts_expected=true')
    }
    const trip = this.#trip
    if (trip?.clientId !== clientId) return
    const passedMs = this.clock.now() - trip.startedAt
    if (messageStatus !== 'send_going' && trip.uploadMs === undefined) {
      this.#trip = { ...trip, uploadMs: passedMs }
      this.#log('voice_upload_sent', `voice_upload_ms=${passedMs}`, `success=${messageStatus === 'send_succeed'}`)
    }
    const hasAnswer = messages.some((one) => one.streamRequestId === clientId && MessageInfo.getText(one).trim())
    if (hasAnswer && trip.firstTokenMs === undefined) {
      const { uploadMs = 0 } = trip
      this.#trip = { ...trip, uploadMs, firstTokenMs: passedMs - uploadMs }
      this.#log('assistant_first_token', `voice_upload_ms=${uploadMs}`, `ai_first_token_ms=${passedMs - uploadMs}`)
    }
  }

  /** Nothing for the answer to a text. */
  timingOf({ streamRequestId }: MessageInfo): ChatTtsPlaybackTiming {
    const trip = this.#trip
    if (!trip || trip.clientId !== streamRequestId) return {}
    const { uploadMs: voiceUploadMs, firstTokenMs: aiFirstTokenMs, startedAt: voiceMessageStartedAtMs } = trip
    return { voiceUploadMs, aiFirstTokenMs, voiceMessageStartedAtMs }
  }

  #log(status: string, ...facts: readonly string[]) {
    log(['chat_tts_first_audio_metric', `status=${status}`, ...facts].join(' '))
  }
}
