/*
 * Puts the upload test page together from one log, one manual upload and one benchmark that live
 * as long as the page. Both workers write into the same log, which the last card shows. The
 * options and the records come from UploadTestRecordService: the options are read after the page
 * appears, and the benchmark cards wait for them. Changes flow back through the function that
 * useOptions returns, while the buttons in the header show and export the stored records.
 */
import { useEffect, useRef, useState } from 'react'
import { Clock } from '#/base/Clock'
import { formatFileSize } from '#/base/fileSizes'
import { useService, useServices, useStore, useStoreByFrame } from '#/base/react'
import { AppConfig } from '#/model/config/AppConfig'
import { ShareSheet } from '#/platform/ShareSheet'
import { saveFile } from '#/platform/saveFile'
import { Button, IconButton } from '#/ui/controls'
import { LineIcon, signs } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { ControlCard } from '#/ui/panel'
import { Toasts } from '#/ui/toast'
import { Benchmark } from './Benchmark'
import styles from './R2UploadTestPage.module.css'
import { SingleUpload } from './SingleUpload'
import { TestLog } from './TestLog'
import { TestRecordsDialog } from './TestRecordsDialog'
import { TestUpload } from './TestUpload'
import { UploadBenchmark } from './UploadBenchmark'
import { DeviceInfo } from './UploadTestRecord'
import { type TestPageOptions, UploadTestRecordService } from './UploadTestRecordService'

/** Sends files into the object storage by hand, and measures which way is the fastest. */
export function R2UploadTestPage() {
  const services = useServices()
  const { uploadBaseUrl, serverConfig } = useService(AppConfig)
  // The log has to exist before the two workers below, as both receive it. The initializer
  // functions keep all three across renders, so running uploads and written lines survive a new
  // rendering.
  const [log] = useState(() => new TestLog(services.get(Clock)))
  const [upload] = useState(() => TestUpload.open(services, log))
  const [benchmark] = useState(() => UploadBenchmark.open(services, log))
  // Undefined until the stored options are read, and the benchmark cards are left out for that
  // time. They would otherwise show a choice that the stored one then replaces.
  const [options, setOptions] = useOptions(log)
  return (
    <BasePage title="R2 上传测试" leading={<BackIconPanel />} actions={<RecordButtons log={log} />}>
      <ControlCard title="0. 当前配置">
        <p className={styles.text}>
          分片阈值: {formatFileSize(serverConfig.chunkUploadThreshold)}
          <br />
          分片大小: {formatFileSize(serverConfig.chunkSize)}
          <br />
          Worker URL: {uploadBaseUrl}
        </p>
      </ControlCard>
      <SingleUpload upload={upload} log={log} />
      {options && <Benchmark benchmark={benchmark} options={options} onOptions={setOptions} />}
      <ControlCard title="8. 日志">
        <LogLines log={log} />
      </ControlCard>
    </BasePage>
  )
}

/** What the developer chose the last time. Nothing until it has been read. */
function useOptions({ add: log }: TestLog) {
  const records = useService(UploadTestRecordService)
  const [options, setOptions] = useState<TestPageOptions>()
  useEffect(() => {
    const open = async () => {
      // Loading comes first, because the number of records logged below is read from the service's
      // state.
      await records.load()
      setOptions(await records.loadOptions())
      // Asked for after the options are set, so the benchmark cards need not wait for it. If
      // finding the device fails, the line says "未知" and the remaining steps go on.
      const device = await records.getDeviceInfo().then(DeviceInfo.getDisplayName, () => '未知')
      log(`[Record] 设备: ${device}`, `[Record] 已有 ${records.state.records.length} 条测试记录`)
      log('[Record] 已恢复上次测试选项')
    }
    void open()
  }, [records, log])
  // The page takes the new options at once, and saving runs alongside without being awaited.
  const choose = (options: TestPageOptions) => {
    setOptions(options)
    void records.saveOptions(options)
  }
  return [options, choose] as const
}

function RecordButtons({ log }: { log: TestLog }) {
  const service = useService(UploadTestRecordService)
  const navigator = useService(Navigator)
  const sheet = useService(ShareSheet)
  const { showToast } = useService(Toasts)
  // Selecting the number alone spares a rendering when the records change but their count does
  // not. Zero hides the badge and disables the export.
  const count = useStore(service, ({ records }) => records.length)

  // The dialog is opened through the navigator, outside this component's markup, so it gets its
  // closing function and the log callback as props.
  const showRecords = () => {
    const onCleared = () => log.add('[Record] 已清空所有测试记录')
    navigator.open<void>({
      kind: 'popup',
      content: ({ close }) => <TestRecordsDialog onClose={close} onCleared={onCleared} />,
    })
  }
  const exportRecords = async () => {
    log.add('[Record] 开始导出测试记录...')
    try {
      const file = await service.exportToJson()
      const text = `包含 ${count} 条测试记录`
      // If sharing answers with false, the file is saved under its own name instead. An exception
      // takes neither way: it goes to the catch below, which reports it in the log and in a toast.
      if (!(await sheet.share({ title: '上传测试报告', text, file }))) saveFile(file, file.name)
      log.add('[Record] 导出完成')
    } catch (exception) {
      log.add(`[Record] 导出失败: ${exception}`)
      showToast(`导出失败: ${exception}`)
    }
  }
  return (
    <>
      <IconButton label="测试记录" className={styles.records} onClick={showRecords}>
        <LineIcon path={signs.clock} />
        {count > 0 && <span className={styles.badge}>{count}</span>}
      </IconButton>
      <IconButton label="导出记录" disabled={count === 0} onClick={() => void exportRecords()}>
        <LineIcon path={signs.download} />
      </IconButton>
    </>
  )
}

/** Follows its last line. */
function LogLines({ log }: { log: TestLog }) {
  const lines = useStoreByFrame(log, (state) => state.lines)
  const box = useRef<HTMLPreElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new line moves it
  useEffect(() => {
    // Runs after the new text is in the document, since scrollHeight would not yet count the last
    // line before that.
    box.current?.scrollTo({ top: box.current.scrollHeight })
  }, [lines])
  return (
    <>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it */}
      <pre ref={box} className={styles.log} role="log" aria-label="日志" tabIndex={0}>
        {lines.join('\n')}
      </pre>
      <Button variant="text" onClick={() => log.clear()}>
        清空日志
      </Button>
    </>
  )
}
