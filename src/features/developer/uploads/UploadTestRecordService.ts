import { type InferOutput, nullish } from 'valibot'
import { Clock } from '#/base/Clock'
import { formatDate } from '#/base/dates/formatDate'
import { logDebug, logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { read, record, wholeNumber } from '#/base/schema'
import { inTurn } from '#/base/timing/inTurn'
import { documents } from '#/platform/cachePaths'
import { Device } from '#/platform/Device'
import { Files } from '#/platform/Files'
import { type DeviceInfo, localTime, type UploadTestRecord, uploadTestRecordSchema } from './UploadTestRecord'

const recordsPath = `${documents}/upload_test_records.json`
const damagedPath = `${documents}/upload_test_records_damaged.json`
const optionsPath = `${documents}/upload_test_options.json`
const megabyte = 1024 * 1024

const usualOptions = { testFileSize: 60 * megabyte, chunkSize: 5 * megabyte }

/** What the developer has chosen to compare, in bytes. */
export type TestPageOptions = InferOutput<typeof optionsSchema>
const optionsSchema = record({
  testFileSize: nullish(wholeNumber, usualOptions.testFileSize),
  chunkSize: nullish(wholeNumber, usualOptions.chunkSize),
})

interface App {
  readonly files: Pick<Files, 'info' | 'read' | 'write' | 'move'>
  readonly device: Pick<Device, 'facts'>
  readonly clock: Pick<Clock, 'now'>
}

/** Keeps what was measured on this phone, the newest first. */
export class UploadTestRecordService extends Store<{ readonly records: readonly UploadTestRecord[] }> {
  static make = ({ get }: Services) =>
    new UploadTestRecordService({ files: get(Files), device: get(Device), clock: get(Clock) })

  readonly #inTurn = inTurn()
  #loading?: Promise<void>
  /** Records that are damaged or of another version: they stay in the file as they are. */
  #unreadable: readonly unknown[] = []
  /** Nothing in the file can be read. It is put aside before another one takes its place. */
  #isFileDamaged = false

  constructor(private readonly app: App) {
    super({ records: [] })
  }

  load(): Promise<void> {
    this.#loading ??= this.#load()
    return this.#loading
  }

  addRecord(record: UploadTestRecord): Promise<void> {
    return this.#change((records) => [record, ...records])
  }

  deleteRecord(id: string): Promise<void> {
    return this.#change((records) => records.filter((record) => record.id !== id))
  }

  clearAll(): Promise<void> {
    return this.#change(() => {
      this.#unreadable = []
      return []
    })
  }

  async getDeviceInfo(): Promise<DeviceInfo> {
    const { model, platformVersion } = await this.app.device.facts()
    const systemVersion = `Android ${platformVersion}`
    return { model, systemVersion, platform: 'Android', manufacturer: null, physicalMemory: null }
  }

  async loadOptions(): Promise<TestPageOptions> {
    try {
      const options = read(optionsSchema, await this.#readJson(optionsPath))
      return options.ok ? options.value : usualOptions
    } catch (exception) {
      logHandle(exception, '[TestRecord] 加载测试选项失败')
      return usualOptions
    }
  }

  async saveOptions(options: TestPageOptions) {
    try {
      await this.app.files.write(optionsPath, JSON.stringify(options))
    } catch (exception) {
      logHandle(exception, '[TestRecord] 保存测试选项失败')
    }
  }

  /** All records, as others may read them. */
  async exportToJson(): Promise<File> {
    await this.load()
    const { records } = this.state
    const now = this.app.clock.now()
    const { model } = await this.getDeviceInfo()
    const time = formatDate(new Date(now), 'yyyy-MM-dd_HH_mm_ss')
    const name = `${model.replace(/[<>:"/\\|?*\s]/g, '_')}_upload_test_${time}.json`
    const content = { exportTime: localTime(now), recordCount: records.length, records }
    return new File([JSON.stringify(content, null, 2)], name, { type: 'application/json' })
  }

  async #load() {
    try {
      const stored = (await this.#readJson(recordsPath)) ?? []
      if (!Array.isArray(stored)) throw new TypeError('This is no list')
      const answers = stored.map((value) => ({ value, record: read(uploadTestRecordSchema, value) }))
      this.#unreadable = answers.flatMap(({ value, record }) => (record.ok ? [] : [value]))
      const records = answers.flatMap(({ record }) => (record.ok ? [record.value] : []))
      this.update({ records: records.toSorted((a, b) => Date.parse(b.timestamp) - Date.parse(a.timestamp)) })
      logDebug(`[TestRecord] 加载了 ${records.length} 条记录`)
    } catch (exception) {
      this.#isFileDamaged = true
      logHandle(exception, '[TestRecord] 加载记录失败')
    }
  }

  /** What can't be written holds as long as the app runs. */
  async #change(change: (records: readonly UploadTestRecord[]) => readonly UploadTestRecord[]) {
    await this.load()
    this.update({ records: change(this.state.records) })
    await this.#inTurn(async () => {
      const { files } = this.app
      try {
        if (this.#isFileDamaged) await files.move(recordsPath, damagedPath)
        this.#isFileDamaged = false
        await files.write(recordsPath, JSON.stringify([...this.state.records, ...this.#unreadable]))
        logDebug(`[TestRecord] 保存了 ${this.state.records.length} 条记录`)
      } catch (exception) {
        logHandle(exception, '[TestRecord] 保存记录失败')
      }
    })
  }

  /** Nothing when there is no such file. */
  async #readJson(path: string): Promise<unknown> {
    const { files } = this.app
    return (await files.info(path)) ? JSON.parse(await (await files.read(path)).text()) : undefined
  }
}
