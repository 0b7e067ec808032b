import { join } from 'node:path'
import { hasRealFilmSites } from '#/data/network/filmHosts'
import { ApiDatabase } from './ApiDatabase'
import { Accounts } from './accounts/Accounts'
import { EmailCodes } from './accounts/EmailCodes'
import { Invitations } from './accounts/Invitations'
import { type Letter, Mail, type MailServer } from './accounts/Mail'
import { Passkeys } from './accounts/Passkeys'
import { Passwords } from './accounts/Passwords'
import { ArticleFiles } from './articles/ArticleFiles'
import { ArticleJobs } from './articles/ArticleJobs'
import { ArticleMaker } from './articles/ArticleMaker'
import { ArticleShelves } from './articles/ArticleShelves'
import { FileKeys } from './articles/FileKeys'
import { Coach } from './coach/Coach'
import { Dialogues } from './coach/Dialogues'
import { DiskStore } from './files/DiskStore'
import { Files } from './files/Files'
import { ProjectStore } from './files/ProjectStore'
import { FilmSites } from './films/FilmSites'
import { Hosted } from './hosted/Hosted'
import { startProject } from './hosted/startProject'
import { Language, type LanguageServers } from './language/Language'
import { type Group, type Library, Shelf } from './libraries/Shelf'
import { Neighbours } from './Neighbours'
import { OpenSockets } from './OpenSockets'
import { PushMessages } from './PushMessages'
import { Reports } from './Reports'
import { Room } from './Room'
import { StudySessions } from './StudySessions'
import { hostedProject, ownPostgres, root, settings } from './settings'
import { Shares } from './share/Shares'
import { Speech } from './speech/Speech'
import { VoiceSamples } from './speech/VoiceSamples'
import { Wishes } from './speech/Wishes'
import { Uploads } from './Uploads'

interface Places {
  /** The folder of this server. */
  readonly data: string
  /** That of the embedded database. Without it, what learners learn vanishes with the backend. */
  readonly database: string | undefined
  /** Another folder for what all servers on the same database have to reach, or "project" for the storage of that. */
  readonly filesAt: string | undefined
  readonly languageServers: LanguageServers | undefined
  readonly mailServer: MailServer | undefined
  /** It gets tables of its own, keeps the e-mails as `letters`, and does nothing before it is asked. */
  readonly isOfTest: boolean
  /** Asks this very backend, which stands in for the sites of films. */
  readonly askHere: (address: string, init?: RequestInit) => Promise<Response>
}

/** What every route finds in its context. */
export type Parts = Awaited<ReturnType<typeof openParts>>['parts']

/** Makes all that lives longer than a request, and hands each part the others that it needs. */
export async function openParts(places: Places) {
  const { data, database, filesAt, languageServers, mailServer, isOfTest, askHere } = places
  const postgres = ownPostgres()
  const project = hostedProject() ?? (postgres ? await startProject(database, postgres) : startProject(database))
  const databaseUrl = project instanceof Promise ? project.then(({ databaseUrl }) => databaseUrl) : project.databaseUrl
  const db = isOfTest ? await ApiDatabase.ofTest(databaseUrl, data) : new ApiDatabase(databaseUrl)
  const hosted = new Hosted(project)
  const filesFolder = filesAt === 'project' ? undefined : (filesAt ?? join(data, 'files'))
  const files = new Files(db, filesFolder ? new DiskStore(filesFolder) : new ProjectStore(hosted))
  const room = new Room([data, filesFolder ?? data])
  const uploads = new Uploads(db, files)
  const reports = new Reports(db, data)
  const push = new PushMessages(db, hosted)

  const accounts = new Accounts(db)
  const letters: Letter[] = []
  const codes = new EmailCodes(db, new Mail(mailServer, isOfTest ? (letter) => letters.push(letter) : undefined))
  const neighbours = new Neighbours(db, () => openSockets.breakAll())
  const openSockets = new OpenSockets(accounts, neighbours)

  const language = new Language(languageServers)
  const speech = new Speech(join(data, 'speech'))
  const voiceSamples = new VoiceSamples(files)
  if (!isOfTest) {
    speech.wake() // most tests hear nothing
    voiceSamples.removeUnused(hosted).catch((error) => console.warn('Voice samples stay:', error))
  }

  const isReal = hasRealFilmSites(settings)
  const films = new FilmSites(isReal ? fetch : askHere, isReal)
  const shares = new Shares(db)
  const jobs = new ArticleJobs(db)
  const shelves = new ArticleShelves(db, jobs, uploads, shares)
  const articleFiles = new ArticleFiles(files, join(root, 'generated/articles'))
  const maker = new ArticleMaker({
    room,
    films,
    shelves,
    jobs,
    speech,
    voiceSamples,
    language,
    uploads,
    files: articleFiles,
    isEager: !isOfTest,
  })

  const dialogues = new Dialogues(db, uploads)
  const coach = new Coach({
    accounts,
    dialogues,
    language,
    neighbours,
    sockets: openSockets,
    uploads,
    async findText(account, articleId) {
      const article = await shelves.find(account, articleId)
      if (article?.status !== 'DONE') return undefined
      await maker.prepare(articleId)
      const sentences = await articleFiles.readSentences(article)
      return { ...article, sentences: sentences.map(({ sentence, translation }) => [sentence, translation] as const) }
    },
  })

  const parts = {
    accounts,
    codes,
    passkeys: new Passkeys(db, accounts),
    passwords: new Passwords(db),
    articles: { shelves, maker, files: articleFiles, keys: new FileKeys(db) },
    coach,
    dialogues,
    /** Those that all API servers share. */
    files,
    films,
    groups: new Shelf<Group>(db, 'group'),
    hosted,
    invitations: new Invitations(db),
    language,
    libraries: new Shelf<Library>(db, 'library'),
    openSockets,
    push,
    reports,
    room,
    shares,
    speech,
    studySessions: new StudySessions(db),
    uploads,
    voiceSamples,
    wishes: new Wishes(db),
  }

  await neighbours.open()
  return {
    parts,
    db,
    letters,
    /** Once nobody asks any more: first those that still write, then where they do. */
    async close() {
      push.close()
      neighbours.close()
      await Promise.all([speech.close(), language.close(), maker.close()])
      await Promise.all([files.close(), reports.close()])
      if (isOfTest && !database) await db.remove()
      await db.close()
      await hosted.close()
    },
  }
}
