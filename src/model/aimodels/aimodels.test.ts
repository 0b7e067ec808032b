import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import { AIModelConfigs } from './AIModelConfigs'
import { AIModelManager } from './AIModelManager'

const model = (id: string) => ({
  id,
  displayName: id,
  filename: `${id}.bin`,
  fileSizeMB: 500,
  downloadUrl: 'https://models.test',
  modelType: 'ModelType.qwen',
})
const catalogueOf = (...models: object[]) => JSON.stringify({ models, recommendModelId: null })

test.each([
  ['the hosted one', async () => catalogueOf(model('hosted')), ['hosted']],
  ['the own one while that is out of reach', () => Promise.reject(new Error('offline')), ['own']],
  ['the own one when that is empty', async () => '', ['own']],
  ['none when a model lacks its size', async () => catalogueOf({ ...model('a'), fileSizeMB: undefined }), []],
])('the catalogue is %s, and is read once', async (_, getHostedText, expected) => {
  const ask = vi.fn(getHostedText)
  const configs = new AIModelConfigs(ask, async () => catalogueOf(model('own')))
  for (let time = 0; time < 2; time++) expect((await configs.getAllConfigs()).map(({ id }) => id)).toEqual(expected)
  expect(ask).toHaveBeenCalledOnce()
})

test('only a download that was cut off is compared with what lies on the device', async () => {
  const files = new FakeFiles()
  for (const id of ['found', 'arrived']) await files.write(`documents/models/${id}/${id}.task`, 'model')
  const saved = (id: string, status: string) => [
    `model_status_${id}`,
    JSON.stringify({ config: model(id), status: `AIModelStatus.${status}`, progress: 0.5 }),
  ]
  const preferences = new FakePreferences(
    Object.fromEntries([
      saved('arrived', 'downloading'),
      saved('lost', 'downloading'),
      saved('deleted', 'downloaded'),
      ['model_status_damaged', '{'],
    ]),
  )
  const ids = ['found', 'arrived', 'lost', 'deleted', 'damaged']
  const configs = new AIModelConfigs(
    async () => catalogueOf(...ids.map(model)),
    async () => '',
  )
  const manager = new AIModelManager(configs, preferences, files, new FakeClock())
  await manager.initialize()
  const found = Object.entries(manager.state.statuses).map(([id, { status, progress }]) => [id, status, progress])
  expect(found).toEqual([
    ['found', 'downloaded', 0],
    ['arrived', 'downloaded', 1],
    ['lost', 'notDownloaded', 0],
    ['deleted', 'downloaded', 0.5],
    ['damaged', 'notDownloaded', 0],
  ])
})
