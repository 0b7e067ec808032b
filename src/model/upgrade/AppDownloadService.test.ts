/*
 * Runs the download service against files in memory and a fetcher that either writes "app" or
 * brings nothing, and compares answers, state and files.
 */
import { expect, test } from 'vitest'
import type { FileFetcher } from '#/data/downloads/FileFetcher'
import { FakeFiles } from '#/platform/Files'
import { AppDownloadService } from './AppDownloadService'

const address = 'https://files.test/app.apk'
/** Of "app". */
const sha256 = 'a172cedcae47474b615c54d510a5d84a8dea3032e958587430b413538be3f333'

function start(isThere = true) {
  const files = new FakeFiles()
  const downloadFile: FileFetcher['downloadFile'] = async (_, { cacheFilePath = '', onReceiveProgress } = {}) => {
    onReceiveProgress?.(1, 4)
    // Reads the store right after the report, 1 of 4 bytes, because the progress is back at 0 once
    // the download ends.
    steps.push(service.state.progress)
    if (isThere) await files.write(cacheFilePath, 'app')
    return isThere ? cacheFilePath : undefined
  }
  const service = new AppDownloadService({ downloadFile }, files)
  const steps: number[] = []
  return { service, files, steps }
}

test('a package is kept until it goes, and its progress is told', async () => {
  const { service, files, steps } = start()
  // The second call comes while the first still runs, and gets undefined. The single step of 0.25
  // shows that the fetcher was asked once.
  const [answer, second] = await Promise.all([
    service.startDownload({ address, sha256 }),
    service.startDownload({ address, sha256 }),
  ])
  const path = 'documents/app-release.apk'
  expect([answer, second, steps]).toEqual([{ ok: true, value: path }, undefined, [0.25]])
  expect(service.state).toEqual({ isDownloading: false, progress: 0, downloadedApkPath: path })
  expect(await service.resolveDownloadedApkPathOrClear()).toBe(path)
  await files.remove(path)
  // The state still names the path at this point; asking for it finds the file gone and forgets
  // it.
  expect(await service.resolveDownloadedApkPathOrClear()).toBeNull()
})

test('a package that is not the announced one is thrown away; a lost one leaves nothing', async () => {
  const { service, files } = start()
  expect(await service.startDownload({ address, sha256: '00' })).toEqual({ ok: false, error: 'damaged' })
  // Being refused is not enough: the damaged file must be gone too.
  expect(await files.list('documents')).toEqual([])
  const lost = start(false).service
  expect(await lost.startDownload({ address, sha256: null })).toEqual({ ok: false, error: 'lost' })
  expect(lost.state).toEqual({ isDownloading: false, progress: 0, downloadedApkPath: null })
})
