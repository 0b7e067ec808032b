import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Clock } from '#/base/Clock'
import { VideoFiles } from '#/model/video/VideoFiles'
import { Device } from '#/platform/Device'
import { FakeFiles } from '#/platform/Files'
import { FakeMediaControls, MediaControls } from '#/platform/MediaControls'
import { renderStack } from '#/ui/testing/renderStack'
import { showVideo } from './VideoViewer'

test('a film that cannot be downloaded is tried from its address, and the learner is told', async () => {
  const { navigator, services, clock } = await renderStack('The page below')
  services
    .add(Clock, () => clock)
    .add(Device, () => ({ network: 'wifi', onNetwork: () => () => {} }) as unknown as Device)
    .add(MediaControls, () => new FakeMediaControls())
    .add(VideoFiles, () => new VideoFiles(new FakeFiles(), { downloadFile: async () => undefined }))
  const videoPath = `${window.origin}/no-film.mp4`
  void showVideo(navigator, { videoPath, fileMimeType: 'video/mp4' })
  await expect.element(page.getByText('Failed to download file')).toBeVisible()
  await expect.element(page.getByText('Loading error')).toBeVisible()
  expect(document.querySelector('video')?.src).toBe(videoPath)
})
