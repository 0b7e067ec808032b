import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserSentenceBook } from '#/data/synced/models/UserSentenceBook'
import { RepositoryService } from '#/data/synced/RepositoryService'
import { addToDetail } from './addWaitingStudy'
import type { DailyDetail, DailyDetailItem } from './DailyDetail'
import { StudyReports } from './StudyReports'
import { StudyRepository } from './StudyRepository'

const books = { word: UserGlossaryBook, sentence: UserSentenceBook }

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  /** After a failure it is what the server doesn't know of yet. */
  readonly detail: DailyDetail | null
  /** The learner's first books: the app gave them their names, and shows them in its own language. */
  readonly defaultBookIds: ReadonlySet<string>
}

/** What the learner has studied today, for one page, with what the server doesn't know of yet. */
export class TodayStudy extends Store<State> {
  static open = ({ get }: Services) =>
    new TodayStudy(get(StudyRepository), get(StudyReports), get(RepositoryService), async (id) => {
      const { ChatAgentProvider } = await import('#/model/chat/ChatAgentProvider') // most days have no chats
      const agents = get(ChatAgentProvider)
      if (!agents.getChatAgent(id)) await agents.refreshData()
      const agent = agents.getChatAgent(id)
      return agent?.dialogue?.remarkName || agent?.name
    })

  constructor(
    private readonly repository: Pick<StudyRepository, 'today' | 'getTodayDetail'>,
    private readonly reports: Pick<StudyReports, 'getWaiting' | 'questions'>,
    private readonly records: Pick<RepositoryService, 'get' | 'userId'>,
    /** What the learner calls somebody to chat with. */
    private readonly findName: (id: string) => Promise<string | undefined>,
  ) {
    super({ status: 'loading', detail: null, defaultBookIds: new Set() })
  }

  async load(): Promise<void> {
    this.update({ status: 'loading' })
    const { counted, waiting } = await this.reports.questions.ask(async () => {
      const counted = await this.repository.getTodayDetail()
      return { counted, waiting: await this.reports.getWaiting() }
    })
    const detail = addToDetail(
      counted ?? { totalStudyDurationMs: 0, items: [] },
      waiting.filter(({ date }) => date === this.repository.today),
    )
    // No row changes its name while it is read.
    const types = new Set(detail.items.map(({ resourceType }) => resourceType))
    const [items, ...defaultBookIds] = await Promise.all([
      Promise.all(detail.items.map((item) => this.#nameChat(item))),
      ...(['word', 'sentence'] as const).map((type) => (types.has(type) ? this.#findDefaultBooks(type) : [])),
    ])
    this.update({
      status: counted ? 'ready' : 'failed',
      detail: { ...detail, items },
      defaultBookIds: new Set(defaultBookIds.flat()),
    })
  }

  async #nameChat(item: DailyDetailItem): Promise<DailyDetailItem> {
    const name = item.resourceType === 'chat' ? await this.findName(item.resourceId) : undefined
    return name ? { ...item, resourceTitle: name } : item
  }

  async #findDefaultBooks(type: keyof typeof books): Promise<string[]> {
    const isDefault = { where: { userId: this.records.userId, isDefault: true } }
    const found = await this.records.get(books[type], isDefault, { policy: 'awaitRemoteWhenNoneExist' })
    return found.ok ? found.value.map(({ id }) => id) : []
  }
}
