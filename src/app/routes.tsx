import { aboutRoutes } from '#/features/about'
import { accountRoutes } from '#/features/account'
import { articleListRoutes } from '#/features/articles'
import { articleRoutes } from '#/features/articlestudy'
import { assessmentRoutes } from '#/features/assessment'
import { coachRoutes } from '#/features/coach'
import { developerRoutes } from '#/features/developer'
import { dictionaryRoutes } from '#/features/dictionary'
import { homeRoutes } from '#/features/home'
import { introRoutes } from '#/features/intro'
import { learningRoutes } from '#/features/learning'
import { libraryRoutes } from '#/features/libraries'
import { messageRoutes } from '#/features/messages'
import { scannerRoutes } from '#/features/scanner'
import { sentencePlayerRoutes } from '#/features/sentenceplayer'
import { sentenceRoutes } from '#/features/sentences'
import { settingsRoutes } from '#/features/settings'
import { shareRoutes } from '#/features/share'
import { studySettingsRoutes } from '#/features/studysettings'
import { studyRoutes } from '#/features/studytime'
import { typingRoutes } from '#/features/typing'
import { webRoutes } from '#/features/web'
import { wordBookRoutes } from '#/features/wordbooks'
import { wordPlayerRoutes } from '#/features/wordplayer'
import { RouteTable } from '#/ui/navigator'
import { NotFoundPage } from '#/ui/page'

export const routeTable = new RouteTable(
  {
    ...homeRoutes,
    ...introRoutes,
    ...dictionaryRoutes,
    ...wordBookRoutes,
    ...sentenceRoutes,
    ...sentencePlayerRoutes,
    ...settingsRoutes,
    ...typingRoutes,
    ...wordPlayerRoutes,
    ...learningRoutes,
    ...studySettingsRoutes,
    ...assessmentRoutes,
    ...studyRoutes,
    ...shareRoutes,
    ...articleRoutes,
    ...libraryRoutes,
    ...accountRoutes,
    ...articleListRoutes,
    ...coachRoutes,
    ...messageRoutes,
    ...scannerRoutes,
    ...aboutRoutes,
    ...webRoutes,
    ...developerRoutes,
  },
  () => <NotFoundPage />,
)
