/*
 * Tests the benchmark at two depths. The first two tests run it with the real TestFiles and
 * UploadMeter on top of a fake clock, fake files and a fake upload, so they also cover making,
 * measuring and removing the files. The third replaces files and meter by small functions whose
 * times follow from a formula, which makes the outcome of the whole matrix predictable.
 */
import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { refusal, success } from '#/base/Outcome'
import type { R2UploadService } from '#/model/uploads/R2UploadService'
import { FakeFiles } from '#/platform/Files'
import { bestConfiguration } from './results'
import { TestFiles } from './TestFiles'
import { UploadBenchmark } from './UploadBenchmark'
import { UploadMeter } from './UploadMeter'

function setUp() {
  const clock = new FakeClock()
  const files = new FakeFiles()
  const lines: string[] = []
  const log = (...more: readonly string[]) => void lines.push(...more)
  const sent: { size: number; content: string; chunkSize?: number; chunkMode?: string }[] = []
  const uploadFile = vi.fn<R2UploadService['uploadFile']>(async (file, { chunkSize, chunkMode }) => {
    // The first 40 bytes stand for the content, enough to tell whether two uploads were given the
    // same file.
    sent.push({ size: file.size, content: await file.slice(0, 40).text(), chunkSize, chunkMode })
    // The upload takes 1000 ms divided by its number, so the first lasts 1000, the second 500 and
    // the third about 333. Distinct times show which measurement landed in which mode.
    await clock.advance(1000 / sent.length)
    return success('https://files.example/test.bin')
  })
  const app = { clock, files, log, uploads: { uploadFile } }
  const save = vi.fn(async () => {})
  // Differs from the part size in wanted, so the expected sizes prove that the requested one
  // reached the upload.
  const config = { serverConfig: { chunkSize: 100_000, maxConcurrentChunks: 3 } }
  const benchmark = new UploadBenchmark({
    ...app,
    files: new TestFiles(app),
    meter: new UploadMeter(app),
    config,
    save,
  })
  return { benchmark, files, sent, lines, save, uploadFile }
}

const wanted = { fileSize: 2_500_000, chunkSize: 1_000_000 }

test('measures each way with a new file, which is gone afterwards', async () => {
  const { benchmark, files, sent, save } = setUp()
  await benchmark.runFullCompareTest(wanted)
  // The direct way is sent as a single part as big as the file, hence its chunkSize of 2,500,000
  // and its sequential mode.
  expect(sent).toMatchObject([
    { size: 2_500_000, chunkSize: 2_500_000, chunkMode: 'sequential' },
    { size: 2_500_000, chunkSize: 1_000_000, chunkMode: 'sequential' },
    { size: 2_500_000, chunkSize: 1_000_000, chunkMode: 'concurrent' },
  ])
  // Three different contents: no mode was measured with the file of another.
  expect(new Set(sent.map(({ content }) => content)).size).toBe(3)
  expect(benchmark.state.fullCompareResult).toMatchObject({ direct: { timeMs: 1000 }, sequential: { timeMs: 500 } })
  expect(save).toHaveBeenCalledWith(benchmark.state.fullCompareResult)
  expect(files.files.size).toBe(0)
})

test('a way that fails costs only itself, a file that can’t be made the rest of the run', async () => {
  const { benchmark, files, uploadFile, lines } = setUp()
  // Refuses the first upload alone. That is the sequential one; the concurrent one falls back to
  // the fake from setUp and succeeds.
  uploadFile.mockResolvedValueOnce(refusal({ kind: 'refused', message: 'no room' }))
  await benchmark.runCompareTest()
  expect(benchmark.state.compareResult).toMatchObject({
    sequential: { isSuccess: false },
    concurrent: { isSuccess: true },
    errorMessage: '串行上传失败: no room',
  })
  // Leaves half a file behind before it throws, so the empty file list at the end shows that
  // unfinished files are removed too.
  vi.spyOn(files, 'append').mockImplementation(async (path) => {
    await files.write(path, 'half of it')
    throw new Error('The phone is full')
  })
  await benchmark.runFullCompareTest(wanted)
  expect(benchmark.state).toMatchObject({ isFullCompareTesting: false })
  expect(benchmark.state.fullCompareResult?.errorMessage).toContain('The phone is full')
  expect(lines.join()).toContain('文件创建失败')
  expect(files.files.size).toBe(0)
})

test('the matrix measures each combination, keeps a record of it and names the best', async () => {
  const lines: string[] = []
  const save = vi.fn(async () => {})
  const benchmark = new UploadBenchmark({
    files: { lend: (size, _, work) => work({ size } as File) },
    // Parts of 20 MB are the quickest, and nothing else works with the smallest ones.
    meter: {
      // The time grows with the size, so the throughput is the same for files of any size: 60 MB
      // is 62,914,560 bytes and takes 6291.456 ms with 20 MB parts, which is 10,000,000 bytes a
      // second, or 9.5 MB/s. Other part sizes take twice as long.
      measure: async ({ size }, mode, _, chunkSize = size) => {
        const isSuccess = mode === 'direct' || chunkSize > 6_000_000
        return { timeMs: (size / 10_000) * (chunkSize === 20 * 1024 * 1024 ? 1 : 2), isSuccess }
      },
    },
    log: (...more) => void lines.push(...more),
    clock: new FakeClock(),
    config: { serverConfig: { chunkSize: 1, maxConcurrentChunks: 3 } },
    save,
  })
  await benchmark.runAutoTest()
  const { autoTestResults, isAutoTesting } = benchmark.state
  // One result and one saved record for each combination, and the flag is down again.
  expect([autoTestResults.length, save.mock.calls.length, isAutoTesting]).toEqual([14, 14, false])
  expect(bestConfiguration(autoTestResults)).toMatchObject({ fileSize: 60 * 1024 * 1024, chunkSize: 20 * 1024 * 1024 })
  expect(lines).toContain('[AutoTest] 结果: 14 通过, 0 失败, 共 14 组配置')
  expect(lines).toContain('[AutoTest]   吞吐量: 9.5 MB/s')
})
