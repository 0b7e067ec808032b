/*
 * Presents three measurements of uploads, each in a card with its settings, a button and its
 * results. The benchmark store does the work and holds the outcome, and this component reads that
 * state and starts the runs. The runs take their sizes from different places: the first card
 * describes the server configuration, the second passes on the chosen options, and the third goes
 * through the list of valid combinations. The options belong to the parent, which receives a
 * complete new object when a chip is chosen.
 */
import { formatFileSize } from '#/base/fileSizes'
import { useService, useStore } from '#/base/react'
import { AppConfig } from '#/model/config/AppConfig'
import { Button, Chips } from '#/ui/controls'
import { ControlCard, ProgressTrack } from '#/ui/panel'
import styles from './R2UploadTestPage.module.css'
import { chunkCountOf, labelOf, testChunkSizes, testFileSizes, validCombinations } from './results'
import { AutoTestResultsView, CompareTestResultView, FullCompareTestResultView } from './TestResults'
import type { UploadBenchmark } from './UploadBenchmark'
import type { TestPageOptions } from './UploadTestRecordService'

interface BenchmarkProps {
  benchmark: UploadBenchmark
  options: TestPageOptions
  /**
   * Receives the whole options, not just the changed part. The chips spread the current ones
   * first, so that choosing a file size keeps the chunk size and the other way round.
   */
  onOptions: (options: TestPageOptions) => void
}

/** The three runs, and what they have found out. */
export function Benchmark({ benchmark, options, onOptions }: BenchmarkProps) {
  // Supplies the figures shown in the first card, where the test file is given as ten times the
  // configured chunk size: with chunks of 5 MB that makes 50 MB.
  const { serverConfig } = useService(AppConfig)
  const state = useStore(benchmark, (state) => state)
  // Every run has its own flag, so a button shows as busy for its own run alone. The full
  // comparison also locks its chips, which keeps the sizes on screen equal to those being
  // measured.
  const { isCompareTesting, compareResult, isFullCompareTesting, fullCompareResult } = state
  const { isAutoTesting, autoTestResults, autoTestIndex } = state
  // Translates the stored option names into the shape shared by chunkCountOf and
  // runFullCompareTest, so the expected number of chunks and the run itself rest on the same
  // sizes.
  const test = { fileSize: options.testFileSize, chunkSize: options.chunkSize }
  // The index counts from one: 1 picks the first combination, at position 0. At 0 the lookup goes
  // to position -1 and gives undefined, for which the card shows a general text instead of a
  // label.
  const current = validCombinations[autoTestIndex - 1]
  return (
    <>
      <ControlCard title="5. 串行 vs 并行对比测试">
        <p className={styles.text}>
          生成 {formatFileSize(10 * serverConfig.chunkSize)} 测试文件，分别使用串行和并行模式上传，对比耗时差异。
        </p>
        <p className={styles.text}>
          当前配置: 分片大小 {formatFileSize(serverConfig.chunkSize)}, 并发数 {serverConfig.maxConcurrentChunks}
        </p>
        <Button isBusy={isCompareTesting} onClick={() => void benchmark.runCompareTest()}>
          运行对比测试
        </Button>
        {compareResult && <CompareTestResultView result={compareResult} />}
      </ControlCard>

      <ControlCard title="6. 完整上传模式对比测试">
        <p className={styles.text}>对比三种上传模式：直接上传 / 串行分片 / 并行分片</p>
        <Chips
          caption="测试文件大小:"
          values={testFileSizes}
          chosen={options.testFileSize}
          label={formatFileSize}
          isDisabled={isFullCompareTesting}
          onChoose={(testFileSize) => onOptions({ ...options, testFileSize })}
        />
        <Chips
          caption="分片大小:"
          values={testChunkSizes}
          chosen={options.chunkSize}
          label={formatFileSize}
          isDisabled={isFullCompareTesting}
          onChoose={(chunkSize) => onOptions({ ...options, chunkSize })}
        />
        <p className={styles.text}>预计分片数: {chunkCountOf(test)} 个</p>
        <Button isBusy={isFullCompareTesting} onClick={() => void benchmark.runFullCompareTest(test)}>
          运行完整对比测试
        </Button>
        {fullCompareResult && <FullCompareTestResultView result={fullCompareResult} />}
      </ControlCard>

      <ControlCard title="7. 自动化测试">
        <p className={styles.text}>遍历所有文件大小和分片大小的有效组合，运行完整对比测试并找出最佳配置。</p>
        <p className={styles.text}>
          文件大小: {testFileSizes.map(formatFileSize).join(', ')}
          <br />
          分片大小: {testChunkSizes.map(formatFileSize).join(', ')}
          <br />
          有效组合: {validCombinations.length} 种 (跳过 文件≤分片 的组合)
        </p>
        {isAutoTesting && (
          <>
            <p className={styles.text}>
              [{autoTestIndex}/{validCombinations.length}] {current ? labelOf(current) : '正在测试...'}
            </p>
            <ProgressTrack value={autoTestIndex} total={validCombinations.length} className={styles.progress} />
          </>
        )}
        <Button isBusy={isAutoTesting} onClick={() => void benchmark.runAutoTest()}>
          运行自动化测试
        </Button>
        {autoTestResults.length > 0 && <AutoTestResultsView results={autoTestResults} />}
      </ControlCard>
    </>
  )
}
