import { boolean, type InferOutput, nullish, number, pipe, string, transform } from 'valibot'
import { list, maybe, record, wholeNumber } from '#/base/schema'

const modelTypes = ['general', 'gemmaIt', 'deepSeek', 'qwen', 'llama', 'hammer'] as const

/** A language model that can run on a phone. */
export type AIModelConfig = InferOutput<typeof aiModelConfigSchema>
export const aiModelConfigSchema = record({
  /** Also names its folder and its file. */
  id: string(),
  displayName: string(),
  /** As it is published. */
  filename: string(),
  fileSizeMB: wholeNumber,
  downloadUrl: string(),
  licenseUrl: maybe(string()),
  /** Written as "ModelType.qwen". */
  modelType: pipe(
    string(),
    transform((text) => modelTypes.find((type) => text === `ModelType.${type}`) ?? 'general'),
  ),
  preferredBackend: nullish(string(), 'PreferredBackend.cpu'),
  temperature: nullish(number(), 1.0),
  topK: nullish(wholeNumber, 40),
  topP: nullish(number(), 0.95),
  maxTokens: nullish(wholeNumber, 1024),
  supportImage: nullish(boolean(), false),
  maxNumImages: nullish(wholeNumber, 0),
  supportsFunctionCalls: nullish(boolean(), false),
  isThinking: nullish(boolean(), false),
})

export const aiModelCatalogueSchema = record({ models: list(aiModelConfigSchema) })

const statuses = ['notDownloaded', 'downloading', 'downloaded', 'selected'] as const

/** How far a model is on this device. */
export type AIModelStatusInfo = InferOutput<typeof aiModelStatusInfoSchema>
export const aiModelStatusInfoSchema = record({
  config: aiModelConfigSchema,
  /** Written as "AIModelStatus.downloaded". */
  status: pipe(
    string(),
    transform((text) => statuses.find((status) => text === `AIModelStatus.${status}`) ?? 'notDownloaded'),
  ),
  /** From 0 to 1. */
  progress: nullish(number(), 0),
  errorMessage: maybe(string()),
  lastUpdated: maybe(string()),
})
