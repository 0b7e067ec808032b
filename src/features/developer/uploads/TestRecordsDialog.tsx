/*
 * Lists the stored test records in a modal, in the order in which the service holds them. The list
 * is read from the service's state through useStore, so a deletion shows up without any copy being
 * kept here. A record starts folded, with sizes, time, device and network in its summary, and its
 * separate measurements inside. Deleting one record goes straight to the service, while clearing
 * them all asks first and then tells the caller.
 */
import { formatDate } from '#/base/dates/formatDate'
import { formatFileSize } from '#/base/fileSizes'
import { useService, useStore } from '#/base/react'
import { Button } from '#/ui/controls'
import { Dialogs } from '#/ui/dialog'
import { LineIcon } from '#/ui/icon'
import { Modal } from '#/ui/page'
import { seconds } from './results'
import styles from './TestRecordsDialog.module.css'
import { Outcome } from './TestResults'
import { DeviceInfo, type NetworkType, networkLabels, UploadTestRecord } from './UploadTestRecord'
import { UploadTestRecordService } from './UploadTestRecordService'

/**
 * One drawing for three kinds of network; the label beside it is what tells 3G, 4G and 5G apart.
 */
const cellular = 'M5 20v-4M10 20v-8M15 20V8M20 20V4'
/**
 * The Record type demands a sign for each key of networkLabels, so a network added there fails the
 * type check until it has one here.
 */
const networkSigns: Readonly<Record<NetworkType, string>> = {
  wifi: 'M3 9a13 13 0 0 1 18 0M6 12.5a8.5 8.5 0 0 1 12 0M9 16a4.2 4.2 0 0 1 6 0M12 19.5v.1',
  mobile4g: cellular,
  mobile5g: cellular,
  mobile3g: cellular,
  ethernet: 'M5 4h14v10H5zM9 14v3h6v-3M12 17v4M9 4v4M12 4v4M15 4v4',
  unknown: 'M9 9a3 3 0 1 1 4.2 2.8c-.8.4-1.2 1-1.2 2.2M12 17.5v.1M12 3a9 9 0 1 0 0 18 9 9 0 0 0 0-18z',
}

/** All that was measured on this phone, the newest first. */
export function TestRecordsDialog({ onClose, onCleared }: { onClose: () => void; onCleared: () => void }) {
  const service = useService(UploadTestRecordService)
  const dialogs = useService(Dialogs)
  const records = useStore(service, (state) => state.records)

  // Nothing happens unless the question is answered with yes. The callbacks wait for clearAll: if
  // it rejects, neither is called and the dialog stays open with its list.
  const clear = async () => {
    const isConfirmed = await dialogs.showNoticeDialog({
      title: '确认清空',
      message: '确定要清空所有测试记录吗？此操作不可撤销。',
      positiveText: '清空',
      negativeText: '取消',
      isDestructive: true,
    })
    if (!isConfirmed) return
    await service.clearAll()
    onCleared()
    onClose()
  }
  return (
    <Modal label="测试记录" barrierColor="var(--dialog-barrier)" onTapOutside={onClose} className={styles.dialog}>
      <header>
        <h2>测试记录</h2>
        <span>共 {records.length} 条</span>
      </header>
      {records.length === 0 ? (
        <p className={styles.none}>暂无测试记录</p>
      ) : (
        <ul>
          {records.map((record) => (
            <RecordItem key={record.id} record={record} onDelete={() => void service.deleteRecord(record.id)} />
          ))}
        </ul>
      )}
      <footer>
        <Button variant="destructive" disabled={records.length === 0} onClick={() => void clear()}>
          清空全部
        </Button>
        <Button variant="outlined" onClick={onClose}>
          关闭
        </Button>
      </footer>
    </Modal>
  )
}

/**
 * The badge needs a fastest mode, and getFastestMode gives undefined when no mode succeeded, so
 * such a record shows none.
 */
function RecordItem({ record, onDelete }: { record: UploadTestRecord; onDelete: () => void }) {
  const { fileSizeBytes, chunkSizeBytes, timestamp, deviceInfo, networkType, results } = record
  const fastest = UploadTestRecord.getFastestMode(record)
  const time = formatDate(new Date(timestamp), 'M/d HH:mm')
  // An empty part is dropped before joining. A record whose model is '' and which has no
  // manufacturer reads as time · network, without two separators in a row.
  const about = [time, DeviceInfo.getDisplayName(deviceInfo), networkLabels[networkType]].filter(Boolean)
  return (
    <li>
      <details className={styles.record}>
        <summary>
          <span className={styles.network}>
            <LineIcon path={networkSigns[networkType]} size={20} />
          </span>
          <span>
            {formatFileSize(fileSizeBytes)} / {formatFileSize(chunkSizeBytes)}
            <small>{about.join(' · ')}</small>
          </span>
          {fastest && <b>{fastest.modeName}</b>}
        </summary>
        <div className={styles.results}>
          {results.map(({ modeName, durationMs, success }) => (
            <p key={modeName}>
              <small>{modeName}</small>
              <strong>{seconds(durationMs)}</strong>
              <Outcome isSuccess={success} />
            </p>
          ))}
        </div>
        <Button variant="text" className={styles.delete} onClick={onDelete}>
          删除
        </Button>
      </details>
    </li>
  )
}
