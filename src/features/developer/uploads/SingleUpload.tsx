/*
 * Takes one file from selection to result, in four cards. TestUpload holds the file, its type, the
 * progress and the outcome, and this component shows that state and passes on the clicks. A chosen
 * file can be sent at once or handed to the queue, and these two ways are enabled separately. The
 * queue card reads the app's R2UploadQueueManager rather than the upload's state, so its counts
 * and its buttons concern that whole queue.
 */
import { formatFileSize } from '#/base/fileSizes'
import { useService, useStore, useStoreByFrame } from '#/base/react'
import { R2UploadQueueManager } from '#/model/uploads/R2UploadQueueManager'
import { pickFiles } from '#/platform/pickFiles'
import { Button, Chips } from '#/ui/controls'
import { LineIcon, signs } from '#/ui/icon'
import { ControlCard, ProgressTrack } from '#/ui/panel'
import styles from './R2UploadTestPage.module.css'
import type { TestLog } from './TestLog'
import { fileTypes, type TestUpload } from './TestUpload'

const syncSign = 'M4.5 12a7.5 7.5 0 0 1 13-5l2 2M19.5 4v5h-5M19.5 12a7.5 7.5 0 0 1-13 5l-2-2M4.5 20v-5h5'

/** One file of the developer's choice: at once, or in the queue. */
export function SingleUpload({ upload, log }: { upload: TestUpload; log: TestLog }) {
  // Subscribes to the whole state, as nearly every field is shown. In the result card an address
  // wins over an error message, and with neither the card says that it is waiting.
  const state = useStoreByFrame(upload, (state) => state)
  // While isUploading holds, the immediate upload is locked and cancelling is possible. Adding to
  // the queue depends on the file alone, so it stays available during an upload.
  const { file, type, statusText, progress, isUploading, uploadedUrl, errorMessage } = state
  // Progress is a fraction from 0 to 1, matching the track's total of 1: 0.256 is shown as
  // "25.6%".
  const percent = `${(progress * 100).toFixed(1)}%`

  const pickFile = async () => {
    // Takes the first file of the answer. An empty answer leaves picked undefined, and the file
    // chosen before stays in place.
    const [picked] = await pickFiles({ accept: '' })
    if (picked) upload.choose(picked)
  }
  return (
    <>
      <ControlCard title="1. 选择文件">
        {file ? (
          <p className={styles.text}>
            {file.name}
            <br />
            大小: {formatFileSize(file.size)}
            <br />
            方式: {upload.wayOf(file)}
          </p>
        ) : (
          <p className={styles.text}>未选择文件</p>
        )}
        <Button variant="outlined" onClick={() => void pickFile()}>
          选择文件
        </Button>
        <Chips caption="文件类型:" values={fileTypes} chosen={type} onChoose={(type) => upload.setType(type)} />
      </ControlCard>

      <ControlCard title="2. 上传控制">
        <p className={styles.text} role="status">
          状态: {statusText}
        </p>
        <ProgressTrack value={progress} total={1} className={styles.progress} />
        <p className={styles.text}>{percent}</p>
        <div className={styles.buttons}>
          <Button disabled={!file || isUploading} onClick={() => void upload.startUpload()}>
            立即上传
          </Button>
          <Button variant="outlined" disabled={!file} onClick={() => upload.addToQueue()}>
            加入队列
          </Button>
        </div>
        <Button variant="destructive" disabled={!isUploading} onClick={() => upload.cancelUpload()}>
          取消上传
        </Button>
      </ControlCard>

      <Queue log={log} />

      <ControlCard title="4. 上传结果">
        {uploadedUrl ? (
          <p className={styles.text}>
            <strong className={styles.success}>上传成功!</strong>
            <br />
            <span className={styles.address}>{uploadedUrl}</span>
          </p>
        ) : errorMessage ? (
          <p className={styles.failure}>上传失败: {errorMessage}</p>
        ) : (
          <p className={styles.text}>等待上传...</p>
        )}
      </ControlCard>
    </>
  )
}

function Queue({ log }: { log: TestLog }) {
  const queue = useService(R2UploadQueueManager)
  // Processing and pausing are separate facts: the first decides the icon and its text, the second
  // whether the button resumes or pauses. For data-busy, false is turned into undefined because
  // React would write the attribute as "false", and a style rule asking for its mere presence
  // would still match.
  const { waitingCount, isProcessing, isPaused } = useStore(queue, (state) => state)
  // The queue is the manager's, so this empties it for its other users too. The line goes into the
  // page's log because the manager is not given that log here.
  const clear = () => {
    queue.clear()
    log.add('队列已清空')
  }
  return (
    <ControlCard title="3. 队列状态">
      <p className={styles.queue}>
        <span data-busy={isProcessing || undefined}>
          <LineIcon path={isProcessing ? syncSign : signs.pause} size={20} />
          {isProcessing ? '正在处理' : '空闲'}
        </span>
        <span>等待: {waitingCount} 个任务</span>
      </p>
      <div className={styles.buttons}>
        <Button variant="outlined" onClick={() => (isPaused ? queue.resume() : queue.pause())}>
          {isPaused ? '恢复队列' : '暂停队列'}
        </Button>
        <Button variant="outlined" onClick={clear}>
          清空队列
        </Button>
      </div>
    </ControlCard>
  )
}
