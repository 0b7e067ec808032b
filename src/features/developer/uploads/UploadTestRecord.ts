/*
 * Defines the form in which a comparison is kept, and builds such records from fresh results. The
 * types are inferred from the schemas, so what is checked on reading and what the code may use
 * can't drift apart. Missing counts and texts get defaults, while a timestamp must be present and
 * readable as a date. UploadTestRecord and DeviceInfo are each both a type and an object of helper
 * functions, which TypeScript keeps apart by use.
 */
import { boolean, check, type InferOutput, nullish, pipe, string, transform } from 'valibot'
import { formatDate } from '#/base/dates/formatDate'
import { list, maybe, record, wholeNumber } from '#/base/schema'
import { chunkCountOf, type FullCompareTestResult, modeNames, modes } from './results'

export const networkLabels = {
  wifi: 'WiFi',
  mobile4g: '4G',
  mobile5g: '5G',
  mobile3g: '3G',
  ethernet: '有线网络',
  unknown: '未知',
} as const
/**
 * Follows the keys above, so a label added there extends the type and the set of names that the
 * schema accepts.
 */
export type NetworkType = keyof typeof networkLabels

/**
 * Null and a missing value both become 0. A value that is present still has to pass wholeNumber.
 */
const count = nullish(wholeNumber, 0)
const text = nullish(string(), '')

/** The phone on which something was measured. */
export type DeviceInfo = InferOutput<typeof deviceInfoSchema>
const deviceInfoSchema = record({
  model: text,
  systemVersion: text,
  platform: text,
  manufacturer: maybe(string()),
  physicalMemory: maybe(string()),
})

export type UploadModeResult = InferOutput<typeof modeResultSchema>
/**
 * A mode without a success field counts as failed, which keeps it out of the search for the
 * fastest.
 */
const modeResultSchema = record({
  modeName: text,
  durationMs: count,
  success: nullish(boolean(), false),
  errorMessage: maybe(string()),
})

/** One comparison, as it is kept and exported. */
export type UploadTestRecord = InferOutput<typeof uploadTestRecordSchema>
/**
 * An unfamiliar network name becomes 'unknown' instead of failing the check. Object.hasOwn looks
 * at the labels' own keys alone, so a name such as toString, which objects inherit, is not taken
 * for a network.
 */
export const uploadTestRecordSchema = record({
  id: text,
  /** Local time, without a zone. */
  timestamp: pipe(
    string(),
    check((text) => !Number.isNaN(Date.parse(text))),
  ),
  deviceInfo: deviceInfoSchema,
  networkType: pipe(
    string(),
    transform((name): NetworkType => (Object.hasOwn(networkLabels, name) ? (name as NetworkType) : 'unknown')),
  ),
  networkNote: maybe(string()),
  fileSizeBytes: count,
  chunkSizeBytes: count,
  chunkCount: count,
  results: list(modeResultSchema),
  scenario: maybe(string()),
  note: maybe(string()),
})

export const UploadTestRecord = {
  from(result: FullCompareTestResult, deviceInfo: DeviceInfo, now: number): UploadTestRecord {
    return {
      id: crypto.randomUUID(),
      timestamp: localTime(now),
      deviceInfo,
      networkType: 'unknown',
      networkNote: null,
      fileSizeBytes: result.fileSize,
      chunkSizeBytes: result.chunkSize,
      chunkCount: chunkCountOf(result),
      results: modeNames.map((mode) => {
        const { timeMs, isSuccess, errorMessage } = result[mode]
        // A failed mode takes its own message first, then that of the whole run, then null. A mode
        // that succeeded gets null, even if the run broke off later.
        const failure = isSuccess ? null : (errorMessage ?? result.errorMessage ?? null)
        return { modeName: modes[mode].name, durationMs: timeMs, success: isSuccess, errorMessage: failure }
      }),
      scenario: null,
      note: null,
    }
  },

  /** Of two equal ones the later is taken. */
  getFastestMode({ results }: UploadTestRecord): UploadModeResult | undefined {
    const successful = results.filter(({ success }) => success)
    // Without a success Math.min gets no arguments and gives Infinity, and the search in the empty
    // list gives undefined. With 500, 333 and 333 the minimum is 333, and findLast picks the
    // third.
    const bestMs = Math.min(...successful.map(({ durationMs }) => durationMs))
    return successful.findLast(({ durationMs }) => durationMs === bestMs)
  },
}

export const DeviceInfo = {
  // An empty manufacturer is treated like a missing one, so the name does not begin with a space.
  getDisplayName: ({ manufacturer, model }: DeviceInfo) => (manufacturer ? `${manufacturer} ${model}` : model),
}

/** In the form of ISO 8601, to the millisecond. */
export const localTime = (timeMs: number) =>
  `${formatDate(new Date(timeMs), 'yyyy-MM-ddTHH:mm:ss')}.${String(timeMs % 1000).padStart(3, '0')}`
