import { logError, logInfo } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { type HostedFailure, SupabaseService } from './SupabaseService'

const bucket = 'app-configs'
const fileName = 'ai_model_config.json'
const addressSeconds = 15
const patienceMs = 30_000

/** What the hosted backend does for a learner besides keeping records: procedures, and a file that isn't public. */
export class SupabaseDataSource {
  static make = ({ get }: Services) => new SupabaseDataSource(get(SupabaseService))

  constructor(private readonly supabase: Pick<SupabaseService, 'ask' | 'learner'>) {}

  /**
   * Calls a procedure and gives its answer, a value or a list of rows. It works with what the backend knows: see
   * `RepositoryService.waitForPendingWrites`.
   */
  rpc(name: string, parameters: Readonly<Record<string, unknown>>): Promise<Outcome<unknown, HostedFailure>> {
    return this.#execute(`Failed to execute RPC function ${name}`, () =>
      this.supabase.ask((client) => client.rpc(name, parameters)),
    )
  }

  /** Which models the phone itself can run. */
  getContentFromBucketWithPrivateFile(): Promise<Outcome<string, HostedFailure>> {
    return this.#execute(`Failed to download text file from storage: ${bucket}/${fileName}`, async () => {
      const address = await this.supabase.ask(async (client) => {
        const { data, error } = await client.storage.from(bucket).createSignedUrl(fileName, addressSeconds)
        return { data: data?.signedUrl ?? '', error, status: Number(error?.status ?? 0) }
      })
      if (!address.ok) return address
      logInfo(`Downloading text file from signed URL: ${address.value.replace(/\?.*/, '')}`)
      const response = await fetch(address.value, { signal: AbortSignal.timeout(patienceMs) })
      if (response.ok) return success(await response.text())
      return refusal({ kind: 'refused', message: `Failed to download file: HTTP ${response.status}` })
    })
  }

  async #execute<Value>(message: string, work: () => Promise<Outcome<Value, HostedFailure>>) {
    if (!this.supabase.learner.userId) {
      logError('SupabaseDataSourceException: User ID is required')
      return refusal({ kind: 'unreached', message: 'User ID is required' } as const)
    }
    const answer = await work().catch((exception) =>
      refusal({ kind: 'unreached', message: String(exception) } as const),
    )
    if (!answer.ok) logError(`SupabaseDataSourceException: ${message} : ${answer.error.message}`)
    return answer
  }
}
