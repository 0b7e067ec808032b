import { formatFileSize } from '#/base/fileSizes'

/** The ways in which a file is sent, from the simplest on. */
export const modes = {
  direct: { name: '直接上传', shortName: '直接' },
  sequential: { name: '串行分片', shortName: '串行' },
  concurrent: { name: '并行分片', shortName: '并行' },
} as const
export type Mode = keyof typeof modes
export const modeNames = Object.keys(modes) as readonly Mode[]

/** How one upload went. */
export interface Measured {
  readonly timeMs: number
  readonly isSuccess: boolean
  readonly errorMessage?: string
}

export const unmeasured: Measured = { timeMs: 0, isSuccess: false }

export interface TestFile {
  readonly fileSize: number
  readonly chunkSize: number
}

/** The same file size with parts one after the other, and with some at once. */
export interface CompareTestResult extends TestFile {
  readonly sequential: Measured
  readonly concurrent: Measured
  readonly errorMessage?: string
}

/** All ways, for one size of files and parts. */
export interface FullCompareTestResult extends CompareTestResult {
  readonly direct: Measured
}

/** One combination of the matrix. */
export interface AutoTestResult {
  readonly compareResult: FullCompareTestResult
  readonly durationMs: number
}

export const testFileSizes = [20, 60, 100, 200].map((size) => size * 1024 * 1024)
export const testChunkSizes = [5, 10, 20, 40].map((size) => size * 1024 * 1024)

/** Files that are larger than a part. */
export const validCombinations: readonly TestFile[] = testFileSizes.flatMap((fileSize) =>
  testChunkSizes.filter((chunkSize) => chunkSize < fileSize).map((chunkSize) => ({ fileSize, chunkSize })),
)

export const chunkCountOf = ({ fileSize, chunkSize }: TestFile) => Math.ceil(fileSize / chunkSize)
export const labelOf = ({ fileSize, chunkSize }: TestFile) =>
  `${formatFileSize(fileSize)} / ${formatFileSize(chunkSize)}`
export const seconds = (ms: number) => `${(ms / 1000).toFixed(1)}s`

/** By how many percent the second one is faster; 0 unless both came through. */
export const gainOf = (first: Measured, second: Measured) =>
  first.isSuccess && second.isSuccess && first.timeMs > 0 && second.timeMs > 0
    ? ((first.timeMs - second.timeMs) / first.timeMs) * 100
    : 0

/** Of two equal ones the later is taken. */
export function fastestMode(result: FullCompareTestResult): Mode | undefined {
  const successful = modeNames.filter((mode) => result[mode].isSuccess)
  const bestMs = Math.min(...successful.map((mode) => result[mode].timeMs))
  return successful.findLast((mode) => result[mode].timeMs === bestMs)
}

export const fastestModeName = (result: FullCompareTestResult) => {
  const mode = fastestMode(result)
  return mode ? modes[mode].name : '无'
}

export function recommendation(result: FullCompareTestResult): string {
  const fastest = fastestMode(result)
  if (!fastest) return '所有模式都失败，请检查网络或服务器状态'
  if (fastest === 'direct') return '建议：保持直接上传，分片对该文件大小无优势'
  if (fastest === 'sequential') return '建议：使用串行分片，稳定性更好'
  return gainOf(result.direct, result.concurrent) > 20
    ? '建议：使用并行分片上传，性能提升显著'
    : '建议：根据网络状况灵活选择上传模式'
}

/** One way that works is enough. */
export const hasPassed = ({ compareResult }: AutoTestResult) => fastestMode(compareResult) !== undefined

export const failureOf = (result: AutoTestResult) =>
  hasPassed(result) ? undefined : (result.compareResult.errorMessage ?? '所有上传模式都失败')

/** Bytes in a second, with parts side by side. */
export const throughputOf = ({ fileSize, concurrent }: FullCompareTestResult) =>
  Math.round((fileSize / Math.max(1, concurrent.timeMs)) * 1000)

/** The combination with the highest throughput; of two equal ones the earlier. */
export const bestConfiguration = (results: readonly AutoTestResult[]): FullCompareTestResult | undefined =>
  results
    .map(({ compareResult }) => compareResult)
    .filter(({ concurrent }) => concurrent.isSuccess)
    .toSorted((a, b) => throughputOf(b) - throughputOf(a))[0]
