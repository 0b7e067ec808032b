import { Clock } from '#/base/Clock'
import { log, logError, logInfo, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { read } from '#/base/schema'
import { documents } from '#/platform/cachePaths'
import { Files } from '#/platform/Files'
import { Preferences } from '#/platform/Preferences'
import { type AIModelConfig, type AIModelStatusInfo, aiModelStatusInfoSchema } from './AIModelConfig'
import { AIModelConfigs } from './AIModelConfigs'

interface State {
  /** By the ids of the models. */
  readonly statuses: Readonly<Record<string, AIModelStatusInfo>>
}

/** Knows which models lie on this device. None is run so far. */
export class AIModelManager extends Store<State> {
  static make = ({ get }: Services) => new AIModelManager(get(AIModelConfigs), get(Preferences), get(Files), get(Clock))

  #isInitialized = false

  constructor(
    private readonly configs: Pick<AIModelConfigs, 'getAllConfigs'>,
    private readonly preferences: Pick<Preferences, 'get' | 'getJson'>,
    private readonly files: Pick<Files, 'info'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {
    super({ statuses: {} })
  }

  /** Never fails: after an error the next call begins anew. */
  async initialize(): Promise<void> {
    if (this.#isInitialized) return
    try {
      const configs = await this.configs.getAllConfigs()
      const statuses = await Promise.all(configs.map(async (config) => [config.id, await this.#findStatus(config)]))
      this.update({ statuses: Object.fromEntries(statuses) })
      logInfo('设备端推理引擎已停用，跳过自动加载本地模型')
      this.#isInitialized = true
      logInfo('AI模型管理器初始化完成')
    } catch (exception) {
      logError(`AI模型管理器初始化失败: ${exception}`)
    }
  }

  async #findStatus(config: AIModelConfig): Promise<AIModelStatusInfo> {
    const { id } = config
    const saved = this.#readSaved(id)
    if (saved && saved.status !== 'downloading') return saved
    // A download that the app didn't see to its end may have ended all the same.
    if (saved) log(`检测到模型 ${id} 处于下载中状态，检查文件是否已存在`)
    const isThere = await this.#hasFile(id)
    if (saved && isThere) log(`模型 ${id} 文件已存在，设置为已下载状态`)
    if (saved && !isThere) log(`模型 ${id} 文件不存在，重置为未下载状态，允许用户重新下载`)
    return {
      config: saved?.config ?? config,
      status: isThere ? 'downloaded' : 'notDownloaded',
      progress: saved && isThere ? 1 : 0,
      errorMessage: saved?.errorMessage ?? null,
      lastUpdated: new Date(this.clock.now()).toISOString(),
    }
  }

  #readSaved(id: string): AIModelStatusInfo | undefined {
    const key = `model_status_${id}`
    if (this.preferences.get(key) === undefined) return undefined
    const saved = read(aiModelStatusInfoSchema, this.preferences.getJson(key))
    if (saved.ok) return saved.value
    logWarning(`加载模型状态缓存失败: ${id}`)
    return undefined
  }

  async #hasFile(id: string): Promise<boolean> {
    try {
      return (await this.files.info(`${documents}/models/${id}/${id}.task`)) !== undefined
    } catch (exception) {
      logError(`检查模型状态失败: ${id}, 错误: ${exception}`)
      return false
    }
  }
}
