/*
 * Runs three kinds of speed test and keeps their progress and results in the store's state. A run
 * borrows a fresh file from TestFiles for each mode, hands it to the meter, and collects the
 * measurements into one result. The full comparison and the matrix share the same loop over the
 * modes and save what it returns; the short comparison has its own steps and saves nothing. An
 * upload that is refused is noted in its measurement, while an exception ends the remaining modes
 * of that comparison but still yields a result.
 */
import { Clock } from '#/base/Clock'
import { formatFileSize } from '#/base/fileSizes'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { AppConfig } from '#/model/config/AppConfig'
import type { ServerConfig } from '#/model/config/ServerConfig'
import { R2UploadService } from '#/model/uploads/R2UploadService'
import { Files } from '#/platform/Files'
import {
  type AutoTestResult,
  bestConfiguration,
  type CompareTestResult,
  chunkCountOf,
  type FullCompareTestResult,
  fastestModeName,
  gainOf,
  hasPassed,
  labelOf,
  type Measured,
  modeNames,
  modes,
  seconds,
  type TestFile,
  testChunkSizes,
  testFileSizes,
  throughputOf,
  unmeasured,
  validCombinations,
} from './results'
import { TestFiles } from './TestFiles'
import type { TestLog } from './TestLog'
import { UploadMeter } from './UploadMeter'
import { UploadTestRecord } from './UploadTestRecord'
import { UploadTestRecordService } from './UploadTestRecordService'

/**
 * A flag and its result change together: starting clears the old result, and finishing sets the
 * new one in the same update that lowers the flag. The matrix instead adds its results one by one
 * while its flag is up.
 */
interface State {
  readonly isCompareTesting: boolean
  readonly compareResult?: CompareTestResult
  readonly isFullCompareTesting: boolean
  readonly fullCompareResult?: FullCompareTestResult
  readonly isAutoTesting: boolean
  readonly autoTestResults: readonly AutoTestResult[]
  /** The combination that is being measured, counted from 1. */
  readonly autoTestIndex: number
}

/**
 * Holds just what a run uses, so tests can pass plain functions. The part size given to the meter
 * may differ from the one in serverConfig.
 */
interface App {
  readonly files: Pick<TestFiles, 'lend'>
  readonly meter: Pick<UploadMeter, 'measure'>
  readonly log: (...lines: readonly string[]) => void
  readonly clock: Pick<Clock, 'ticks'>
  readonly config: { readonly serverConfig: Pick<ServerConfig, 'chunkSize' | 'maxConcurrentChunks'> }
  readonly save: (result: FullCompareTestResult) => Promise<void>
}

const line = '========================================'
const thinLine = '----------------------------------------'
const wordOf = ({ isSuccess }: Measured) => (isSuccess ? '成功' : '失败')
const outcomeOf = (measured: Measured) => `${seconds(measured.timeMs)} (${wordOf(measured)})`

/** Finds out which way of sending files is the fastest. A run that has begun goes on to its end, with or without its page. */
export class UploadBenchmark extends Store<State> {
  /**
   * Wires the services together. TestFiles and UploadMeter get the same object, so they share one
   * clock and one log with the benchmark.
   */
  static open({ get }: Services, { add: log }: TestLog) {
    const app = { clock: get(Clock), files: get(Files), uploads: get(R2UploadService), log }
    const records = get(UploadTestRecordService)
    // Catches its own failures, because the runs await it: a record that can't be kept costs a
    // line in the log, not the rest of the matrix.
    const save = async (result: FullCompareTestResult) => {
      try {
        // The arguments are evaluated in order, so the time is read after the device information
        // has arrived. It marks the saving, not the start of the test.
        await records.addRecord(UploadTestRecord.from(result, await records.getDeviceInfo(), app.clock.now()))
        log(`[Record] 测试记录已保存 (共 ${records.state.records.length} 条)`)
      } catch (exception) {
        log(`[Record] 保存测试记录失败: ${exception}`)
      }
    }
    return new UploadBenchmark({
      files: new TestFiles(app),
      meter: new UploadMeter(app),
      clock: app.clock,
      config: get(AppConfig),
      log,
      save,
    })
  }

  constructor(private readonly app: App) {
    super({
      isCompareTesting: false,
      isFullCompareTesting: false,
      isAutoTesting: false,
      autoTestResults: [],
      autoTestIndex: 0,
    })
  }

  /** Ten parts of the server's size, one after the other and then side by side. */
  async runCompareTest() {
    const { files, meter, config } = this.app
    const { chunkSize, maxConcurrentChunks } = config.serverConfig
    // With a server part size of 100,000 the file has 1,000,000 bytes.
    const test = { fileSize: 10 * chunkSize, chunkSize }
    const tell = this.#teller('[Compare]')
    this.update({ isCompareTesting: true, compareResult: undefined })
    tell(line, '开始串行 vs 并行对比测试', line, '测试配置:', `  - 文件大小: ${formatFileSize(test.fileSize)}`)
    tell(`  - 分片数: ${chunkCountOf(test)}`, `  - 并发数: ${maxConcurrentChunks}`)
    // Placeholders that keep the result complete. If the second file can't be made, the sequential
    // measurement stands and the concurrent one stays unmeasured.
    let [sequential, concurrent] = [unmeasured, unmeasured]
    let failure: string | undefined
    const measure = async (file: File, mode: 'sequential' | 'concurrent', step: string) => {
      // No part size is passed, so the upload uses the server's own, from which the file size was
      // computed above.
      const measured = await meter.measure(file, mode, `[Compare] ${step}`)
      tell(`${step} 完成: ${wordOf(measured)}, 耗时 ${seconds(measured.timeMs)}`)
      // The first failure is kept: when both modes are refused, the message names the sequential
      // one. An exception in the catch below replaces it.
      if (!measured.isSuccess) failure ??= `${modes[mode].shortName}上传失败: ${measured.errorMessage}`
      return measured
    }
    try {
      tell('[1/3] 创建测试文件...')
      // The borrowed file is meant for the callback alone, and lend answers with what the callback
      // returns. The meter reads its clock inside, so making the file is not part of the measured
      // time.
      sequential = await files.lend(test.fileSize, { prefix: '[Compare] [1/3]' }, (file) => {
        tell(thinLine, '[2/3] 串行上传测试...')
        return measure(file, 'sequential', '[2/3]')
      })
      tell(thinLine, '[3/3] 并行上传测试...', '[3/3] 删除旧文件并创建新文件...')
      const prefixes = { prefix: '[Compare] [3/3]', removalPrefix: '[Compare]' }
      // Borrows a second file instead of sending the first one again, so both modes start with
      // content that is new to the storage.
      concurrent = await files.lend(test.fileSize, prefixes, (file) => measure(file, 'concurrent', '[3/3]'))
    } catch (exception) {
      failure = String(exception)
      tell(`测试异常: ${exception}`)
    }
    // Reached after success and after an exception alike, which is what brings isCompareTesting
    // down in both cases.
    const compareResult = { ...test, sequential, concurrent, errorMessage: failure }
    this.update({ isCompareTesting: false, compareResult })
    tell(line, '对比测试完成', `  串行: ${outcomeOf(sequential)}`, `  并行: ${outcomeOf(concurrent)}`)
    tell(`  提升: ${gainOf(sequential, concurrent).toFixed(1)}%`, line)
  }

  /** The three ways, for one size of files and parts. */
  async runFullCompareTest(test: TestFile) {
    const { config, save } = this.app
    const tell = this.#teller('[FullCompare]')
    this.update({ isFullCompareTesting: true, fullCompareResult: undefined })
    tell(line, '开始完整上传模式对比测试', line, '测试配置:', `  - 文件大小: ${formatFileSize(test.fileSize)}`)
    tell(`  - 分片大小: ${formatFileSize(test.chunkSize)}`, `  - 预期分片数: ${chunkCountOf(test)}`)
    tell(`  - 并发数: ${config.serverConfig.maxConcurrentChunks}`)
    // An exception from making or sending a file comes back as errorMessage in the result, so the
    // lines below run in that case too.
    const result = await this.#compareModes(test, '[FullCompare]', true)
    tell(thinLine, '构建测试结果...')
    this.update({ isFullCompareTesting: false, fullCompareResult: result })
    tell(line, '完整对比测试完成', ...modeNames.map((mode) => `  ${modes[mode].name}: ${outcomeOf(result[mode])}`))
    tell(`  最快模式: ${fastestModeName(result)}`, line)
    // Comes last, when the result is already in the state, so the page need not wait for the
    // record to be kept.
    await save(result)
  }

  /** The same for all combinations. */
  async runAutoTest() {
    const { clock, save } = this.app
    const tell = this.#teller('[AutoTest]')
    // Fixed before the loop, and used for the step labels as well as for the final sum.
    const count = validCombinations.length
    this.update({ isAutoTesting: true, autoTestResults: [], autoTestIndex: 0 })
    tell(line, '开始自动化配置组合测试', line, `文件大小选项: ${testFileSizes.map(formatFileSize).join(', ')}`)
    tell(`分片大小选项: ${testChunkSizes.map(formatFileSize).join(', ')}`)
    tell(`有效组合数: ${count} (跳过 文件大小 <= 分片大小 的组合)`, thinLine)
    // One combination is awaited before the next begins, so their uploads don't compete. The index
    // starts at 0 and the labels at 1: the first of 14 is [1/14].
    for (const [index, test] of validCombinations.entries()) {
      const step = `[${index + 1}/${count}]`
      this.update({ autoTestIndex: index + 1 })
      tell(`${step} ${labelOf(test)} - 开始测试...`)
      const start = clock.ticks()
      const compareResult = await this.#compareCombination(test, `[AutoTest] ${step}`)
      // Lies within the timed span, so durationMs covers making the files, the uploads and the
      // saving. It is more than the sum of the three measured times.
      await save(compareResult)
      const result = { compareResult, durationMs: Math.round(clock.ticks() - start) }
      // Builds a new array from the current state at each turn, so the results so far can be seen
      // while the run goes on.
      this.update({ autoTestResults: [...this.state.autoTestResults, result] })
      tell(`${step} ${labelOf(test)} - ${hasPassed(result) ? '通过' : '失败'}, 耗时 ${seconds(result.durationMs)}`)
    }
    this.update({ isAutoTesting: false })
    // The loop adds exactly one result for each combination, so count minus passed is the number
    // that failed.
    const passed = this.state.autoTestResults.filter(hasPassed).length
    tell(line, '自动化配置组合测试完成', `结果: ${passed} 通过, ${count - passed} 失败, 共 ${count} 组配置`, line)
    tell(...this.#describeBest())
  }

  /**
   * Wraps the shared loop with a heading and a one-line summary. The tag already holds the step,
   * so each line of a combination begins with something like [AutoTest] [1/14].
   */
  async #compareCombination(test: TestFile, tag: string): Promise<FullCompareTestResult> {
    const tell = this.#teller(tag)
    tell(line, `配置: ${labelOf(test)} (${chunkCountOf(test)}个分片)`, line)
    const result = await this.#compareModes(test, tag, false)
    const times = modeNames.map((mode) => `${modes[mode].shortName}=${seconds(result[mode].timeMs)}`)
    tell(`结果: ${times.join(', ')}, 最快=${fastestModeName(result)}`)
    return result
  }

  /**
   * Measures the modes one after the other in the order of modeNames and does not reject when a
   * file or an upload throws. A refused upload is stored and the loop goes on; an exception stops
   * it. If making the second file fails, the first mode keeps its time, the other two stay
   * unmeasured, and errorMessage holds the reason. The flag isDetailed affects the log alone, not
   * what is measured.
   */
  async #compareModes(test: TestFile, tag: string, isDetailed: boolean): Promise<FullCompareTestResult> {
    const { files, meter } = this.app
    const tell = this.#teller(tag)
    // All three begin with the same shared object, so an entry is replaced as a whole and its
    // fields are not changed.
    const measured = { direct: unmeasured, sequential: unmeasured, concurrent: unmeasured }
    try {
      for (const [index, mode] of modeNames.entries()) {
        const step = `[${index + 1}/${modeNames.length}]`
        const prefix = `${tag} ${step}`
        if (isDetailed) tell(thinLine)
        tell(`${step} ${modes[mode].name}${mode === 'direct' ? '测试（单分片模拟）' : '上传测试'}`)
        if (isDetailed) tell('创建测试文件...')
        const prefixes = { prefix, removalPrefix: isDetailed ? prefix : undefined }
        await files.lend(test.fileSize, prefixes, async (file) => {
          if (isDetailed) tell(`${step} 开始上传...`)
          // For the direct mode the part is as large as the file, which makes it a single part:
          // 2,500,000 bytes go as one part of 2,500,000.
          const answer = await meter.measure(file, mode, prefix, mode === 'direct' ? test.fileSize : test.chunkSize)
          // Stored inside the callback, so the measurement survives even if lend throws
          // afterwards.
          measured[mode] = answer
          tell(`${step} ${isDetailed ? '完成: ' : ''}${wordOf(answer)}, 耗时 ${seconds(answer.timeMs)}`)
          if (!answer.isSuccess) tell(`${step} 错误: ${answer.errorMessage}`)
        })
      }
      return { ...test, ...measured }
    } catch (exception) {
      tell(`测试异常: ${exception}`)
      return { ...test, ...measured, errorMessage: String(exception) }
    }
  }

  /**
   * Reads the results from the state, so it must come after the loop has added the last one.
   */
  #describeBest(): readonly string[] {
    const best = bestConfiguration(this.state.autoTestResults)
    if (!best) return ['没有成功的测试结果，无法确定最佳配置']
    return [
      thinLine,
      '最佳配置推荐:',
      `  文件大小: ${formatFileSize(best.fileSize)}`,
      `  分片大小: ${formatFileSize(best.chunkSize)}`,
      `  并行耗时: ${seconds(best.concurrent.timeMs)}`,
      `  吞吐量: ${formatFileSize(throughputOf(best))}/s`,
      thinLine,
    ]
  }

  #teller(tag: string) {
    // Tags each line separately but passes them on in one call: two lines given to the [Compare]
    // teller both begin with [Compare]. The parameter named line hides the ruler constant of the
    // same name here.
    return (...lines: readonly string[]) => this.app.log(...lines.map((line) => `${tag} ${line}`))
  }
}
