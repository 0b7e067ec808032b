import { Clock } from '#/base/Clock'
import { log } from '#/base/log'
import type { Services } from '#/base/Services'
import { UserVoiceTone } from '#/data/synced/models/UserVoiceTone'
import { type RepositoryPolicy, RepositoryService } from '#/data/synced/RepositoryService'

/** The records of the voices that the learner has cloned. The address of its sample tells one from the others. */
export class UserVoiceToneRepository {
  static make = ({ get }: Services) => new UserVoiceToneRepository(get(RepositoryService), get(Clock))

  constructor(
    private readonly repository: Pick<RepositoryService, 'userId' | 'get' | 'upsert' | 'delete'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {}

  /** Empty while nobody is known to the hosted backend. */
  get userId(): string {
    return this.repository.userId
  }

  /** The newest first. Nothing when they can't be had. */
  async getUserVoiceTones(
    policy: RepositoryPolicy = 'awaitRemoteWhenNoneExist',
  ): Promise<readonly UserVoiceTone[] | undefined> {
    const query = { where: { userId: this.userId }, orderBy: { createdAt: 'desc' } } as const
    const found = await this.repository.get(UserVoiceTone, query, { policy })
    return found.ok ? found.value : undefined
  }

  async getUserVoiceToneByUrl(audioUrl: string): Promise<UserVoiceTone | undefined> {
    const found = await this.repository.get(UserVoiceTone, { where: { userId: this.userId, audioUrl } })
    return found.ok ? found.value[0] : undefined
  }

  /** Keeps a voice; one with the same sample takes its place. */
  async saveVoiceTone(voice: Pick<UserVoiceTone, 'key' | 'displayName' | 'audioUrl'>): Promise<boolean> {
    const known = await this.getUserVoiceToneByUrl(voice.audioUrl)
    return this.#upsert(UserVoiceTone.create({ ...voice, id: known?.id, userId: this.userId }, this.clock))
  }

  async updateVoiceToneName(audioUrl: string, displayName: string): Promise<boolean> {
    const voice = await this.getUserVoiceToneByUrl(audioUrl)
    if (!voice) return false
    return this.#upsert({ ...voice, displayName, updatedAt: new Date(this.clock.now()).toISOString() })
  }

  async deleteUserVoiceToneByUrl(audioUrl: string): Promise<boolean> {
    const voice = await this.getUserVoiceToneByUrl(audioUrl)
    return voice !== undefined && (await this.repository.delete(UserVoiceTone, voice)).ok
  }

  async #upsert(voice: UserVoiceTone): Promise<boolean> {
    const { ok } = await this.repository.upsert(UserVoiceTone, voice)
    log(`[UserVoiceToneRepository] Upsert result: ${ok ? 'Success' : 'Failed'}`)
    return ok
  }
}
