import { logInfo } from '#/base/log'
import type { Services } from '#/base/Services'
import { AIModelManager } from './AIModelManager'

/** What writes texts on the device itself, once a model can run there. Until then the server writes them. */
export class EnhancedAIService {
  static make = ({ get }: Services) => new EnhancedAIService(get(AIModelManager))

  #isInitialized = false

  constructor(private readonly manager: Pick<AIModelManager, 'initialize'>) {}

  async initialize(): Promise<boolean> {
    if (this.#isInitialized) return true
    await this.manager.initialize()
    this.#isInitialized = true
    logInfo('增强AI服务初始化完成')
    return true
  }
}
