import { parseJson } from '#/base/json'
import { logDebug } from '#/base/log'
import type { Services } from '#/base/Services'
import { read } from '#/base/schema'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import { readAsset } from '#/platform/readAsset'
import { type AIModelConfig, aiModelCatalogueSchema } from './AIModelConfig'

/** The catalogue of the models, from the hosted backend or, without it, as it came with the app. */
export class AIModelConfigs {
  static make = ({ get }: Services) => new AIModelConfigs(() => getAiModelConfig(get(SupabaseDataSource)), readAsset)

  #loading: Promise<readonly AIModelConfig[]> | undefined

  constructor(
    private readonly getHostedText: () => Promise<string>,
    private readonly readAsset: (path: string) => Promise<string>,
  ) {}

  /** Reads it once in each run of the app, also when that fails. */
  getAllConfigs(): Promise<readonly AIModelConfig[]> {
    this.#loading ??= this.#load()
    return this.#loading
  }

  async #load(): Promise<readonly AIModelConfig[]> {
    const catalogue = read(aiModelCatalogueSchema, parseJson((await this.#readHosted()) || (await this.#readOwn())))
    if (catalogue.ok) return catalogue.value.models
    logDebug(`解析 AI 模型配置失败: ${catalogue.error}`)
    return []
  }

  async #readHosted(): Promise<string> {
    try {
      const text = await this.getHostedText()
      logDebug('成功从 Supabase 加载 AI 模型配置')
      return text
    } catch (exception) {
      logDebug(`从 Supabase 加载 AI 模型配置失败: ${exception}`)
      return ''
    }
  }

  async #readOwn(): Promise<string> {
    try {
      logDebug('使用本地 assets AI 模型配置')
      return await this.readAsset('data/ai_model_config.json')
    } catch (exception) {
      logDebug(`加载本地 AI 模型配置失败: ${exception}`)
      return ''
    }
  }
}

async function getAiModelConfig(hosted: SupabaseDataSource): Promise<string> {
  const answer = await hosted.getContentFromBucketWithPrivateFile()
  if (!answer.ok) throw new Error(answer.error.message)
  return answer.value
}
