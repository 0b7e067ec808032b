import type { Services } from '#/base/Services'
import { normalizeLanguageCode } from '#/base/text/normalizeLanguageCode'
import { GlossaryBook } from '#/data/synced/models/GlossaryBook'
import { GlossaryBookCategory } from '#/data/synced/models/GlossaryBookCategory'
import { type RepositoryPolicy, RepositoryService } from '#/data/synced/RepositoryService'
import { DictMode } from '#/model/profile/DictMode'

export type { GlossaryBook, GlossaryBookCategory }

const inOrder = { sort: 'asc', id: 'asc' } as const

/**
 * The published word books. Lists come from this device's copy and hold what is meant for the learner's language; the
 * `fetch…` methods bring the copy up to date, and leave it as it is while the backend can't be reached.
 */
export class GlossaryBookRepository {
  static make = ({ get }: Services) => new GlossaryBookRepository(get(RepositoryService), get(DictMode))

  constructor(
    private readonly repository: Pick<RepositoryService, 'get'>,
    private readonly dictionary: { readonly dbLanguage: string },
  ) {}

  /** Those at the top. */
  getGlossaryCategories(): Promise<readonly GlossaryBookCategory[]> {
    return this.#getCategories(null)
  }

  getGlossarySubCategories(categoryId: number): Promise<readonly GlossaryBookCategory[]> {
    return this.#getCategories(categoryId)
  }

  /**
   * @param categoryId 0 for all categories; one at the top stands for those below it, too.
   * @param searchText looked for in names and descriptions.
   */
  async getGlossaryBooks(categoryId: number, searchText = ''): Promise<readonly GlossaryBook[]> {
    const below = categoryId === 0 ? [] : await this.getGlossarySubCategories(categoryId)
    const where = categoryId === 0 ? {} : { categoryId: [categoryId, ...below.map(({ id }) => id)] }
    const found = await this.repository.get(GlossaryBook, { where, orderBy: inOrder })
    const text = searchText.toLowerCase()
    return this.#ofLearner(found.ok ? found.value : []).filter(
      ({ name, description }) => name.toLowerCase().includes(text) || description?.toLowerCase().includes(text),
    )
  }

  async getGlossaryBookById(id: string): Promise<GlossaryBook | undefined> {
    const found = await this.repository.get(GlossaryBook, { where: { id } }, { policy: 'awaitRemoteWhenNoneExist' })
    return found.ok ? found.value[0] : undefined
  }

  /** False when the backend was to be asked and couldn't answer. Without `forceRemote` it is asked only for a first copy. */
  async fetchGlossaryBooks({ forceRemote = false } = {}): Promise<boolean> {
    const found = await this.repository.get(GlossaryBook, {}, { policy: policyOf(forceRemote) })
    return found.ok && !found.isOld
  }

  async fetchGlossaryBookCategories({ forceRemote = false } = {}): Promise<boolean> {
    const found = await this.repository.get(GlossaryBookCategory, {}, { policy: policyOf(forceRemote) })
    return found.ok && !found.isOld
  }

  async #getCategories(parentId: number | null): Promise<readonly GlossaryBookCategory[]> {
    const found = await this.repository.get(GlossaryBookCategory, { where: { parentId }, orderBy: inOrder })
    return this.#ofLearner(found.ok ? found.value : [])
  }

  #ofLearner<Item extends { readonly lang: string }>(items: readonly Item[]): readonly Item[] {
    const language = normalizeLanguageCode(this.dictionary.dbLanguage)
    return items.filter(({ lang }) => lang === 'all' || normalizeLanguageCode(lang) === language)
  }
}

const policyOf = (forceRemote: boolean): RepositoryPolicy => (forceRemote ? 'awaitRemote' : 'awaitRemoteWhenNoneExist')
