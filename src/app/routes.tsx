import { aboutRoutes } from '#/features/about'
import { bookListRoutes } from '#/features/booklists'
import { developerRoutes } from '#/features/developer'
import { dictionaryRoutes } from '#/features/dictionary'
import { HomePage, NotBuiltPage } from '#/features/home'
import { introRoutes } from '#/features/intro'
import { learningRoutes } from '#/features/learning'
import { settingsRoutes } from '#/features/settings'
import { studyRoutes } from '#/features/study'
import { studySettingsRoutes } from '#/features/studysettings'
import { typingRoutes } from '#/features/typing'
import type { TextKey } from '#/i18n/AppLocalizations'
import { type Routes, RouteTable } from '#/ui/navigator'
import { NotFoundPage } from '#/ui/page'

/** Every page that stands. */
const built: Routes = {
  ...introRoutes,
  ...dictionaryRoutes,
  ...settingsRoutes,
  ...typingRoutes,
  ...learningRoutes,
  ...bookListRoutes,
  ...studySettingsRoutes,
  ...studyRoutes,
  ...aboutRoutes,
  ...developerRoutes,
}

/** Those to which no other page leads yet. */
const entrances: Readonly<Record<string, TextKey>> = {
  '/home/dictionary?showBackButton=true': 'Dictionary',
  '/search': 'Search',
  '/word/search': 'Word search',
  '/home/mine': 'Mine',
  '/word-learning': 'Daily words',
  '/study/settings': 'Study Settings',
  '/study/learning-data': 'Learning Data',
  '/language': 'Language',
  '/settings/interface-mode': 'Interface Mode',
  '/settings/voice': 'Voice Settings',
  '/settings/storage': 'Data and Storage',
  '/third-party-libraries': 'Acknowledgements',
  '/about': 'About',
  '/log': 'Log',
}

/** Names that are taken already, and what will stand there. */
const planned: Readonly<Record<string, TextKey>> = {
  '/home/article': 'Articles',
  '/home/glossary': 'Word books',
  '/contact-us': 'Contact us',
  '/glossary/player': 'Word player',
  '/glossary/import-words': 'Import words',
  '/glossary/assessment-grade': 'Grade a paper test',
  '/myInvitation': 'Invite friends',
  '/web': 'Web page',
  '/learning-library': 'Learning library',
  '/network-diagnostics': 'Network diagnostics',
  '/createArticle': 'New article',
  '/system-notifications': 'Messages',
  '/system-notifications/detail': 'Message',
  '/sentence-library': 'Sentence books',
  '/sentence/player': 'Sentence player',
  '/sentence/add': 'New sentence',
  '/qr-scanner': 'QR scanner',
}

const notBuilt = Object.fromEntries(
  Object.entries(planned).map(([name, title]) => [name, () => <NotBuiltPage title={title} />]),
)

export const routeTable = new RouteTable(
  { '/home': () => <HomePage entrances={entrances} />, ...notBuilt, ...built },
  () => <NotFoundPage />,
)
