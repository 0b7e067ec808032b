import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeFiles } from '#/platform/Files'
import { UploadTestRecord } from './UploadTestRecord'
import { UploadTestRecordService } from './UploadTestRecordService'

const path = 'documents/upload_test_records.json'
const took = { timeMs: 1000, isSuccess: true }
const result = { fileSize: 12_000_000, chunkSize: 5_000_000, direct: took, sequential: took, concurrent: took }

const start = (files: FakeFiles) => {
  const device = { facts: async () => ({ model: 'Pixel 9/a', platformVersion: '16' }) }
  return new UploadTestRecordService({ files, device, clock: new FakeClock() })
}

async function addTo(service: UploadTestRecordService, timeMs = 0) {
  const record = UploadTestRecord.from(result, await service.getDeviceInfo(), timeMs)
  await service.addRecord(record)
  return record
}

const stored = async (files: FakeFiles, name = path) => JSON.parse(await (await files.read(name)).text())

test('the next start has the records, the newest first, and can export them', async () => {
  const files = new FakeFiles()
  const first = start(files)
  const old = await addTo(first, 1)
  const young = await addTo(first, 2)
  const next = start(files)
  await next.load()
  expect(next.state.records).toEqual([young, old])
  const file = await next.exportToJson()
  expect(file.name).toMatch(/^Pixel_9_a_upload_test_\d{4}-\d\d-\d\d_\d\d_\d\d_\d\d\.json$/)
  expect(JSON.parse(await file.text())).toMatchObject({ recordCount: 2, records: [{ chunkCount: 3 }, {}] })
  await next.deleteRecord(young.id)
  expect(await stored(files)).toEqual([old])
})

test('an unreadable record costs only itself, and stays in the file', async () => {
  const files = new FakeFiles()
  const first = start(files)
  const record = await addTo(first)
  const damaged = { ...record, timestamp: 'yesterday' }
  const foreign = { ...record, networkType: 'satellite', results: [{ modeName: '直接上传' }] }
  await files.write(path, JSON.stringify([damaged, foreign]))
  const next = start(files)
  await next.load()
  expect(next.state.records).toMatchObject([{ networkType: 'unknown', results: [{ success: false, durationMs: 0 }] }])
  await addTo(next)
  expect(await stored(files)).toHaveLength(3)
  expect(await stored(files)).toContainEqual(damaged)
})

test('a file that can’t be read at all is put aside', async () => {
  const files = new FakeFiles()
  await files.write(path, '[{"id": "a", ')
  const service = start(files)
  await addTo(service)
  expect(await stored(files)).toHaveLength(1)
  expect(await (await files.read('documents/upload_test_records_damaged.json')).text()).toBe('[{"id": "a", ')
})
