import { createElement } from 'react'
import { lazyPage, type RouteParameters, type Routes } from '#/ui/navigator'

const AlbumSharePreviewPage = lazyPage(() => import('./AlbumSharePreviewPage'), 'AlbumSharePreviewPage')
const ArticleSharePreviewPage = lazyPage(() => import('./ArticleSharePreviewPage'), 'ArticleSharePreviewPage')
const MyInvitationCodePage = lazyPage(() => import('./MyInvitationCodePage'), 'MyInvitationCodePage')
const SentenceShareSelectionPage = lazyPage(() => import('./SentenceShareSelectionPage'), 'SentenceShareSelectionPage')
const TodaySharePreviewPage = lazyPage(() => import('./TodaySharePreviewPage'), 'TodaySharePreviewPage')

const readCount = (parameters: RouteParameters, name: string) => Number.parseInt(parameters.get(name) ?? '', 10) || 0

/** Pictures to post, each with a code that leads to what it shows. */
export const shareRoutes: Routes = {
  '/myInvitation': () => createElement(MyInvitationCodePage),
  '/share/article': (parameters) => createElement(ArticleSharePreviewPage, { id: parameters.get('id') ?? '' }),
  '/share/sentences': (parameters) => createElement(SentenceShareSelectionPage, { id: parameters.get('id') ?? '' }),
  '/share/album': (parameters) => createElement(AlbumSharePreviewPage, { id: parameters.get('id') ?? '' }),
  '/share/today': (parameters) =>
    createElement(TodaySharePreviewPage, {
      studyMinutes: readCount(parameters, 'minutes'),
      checkinDays: readCount(parameters, 'days'),
      time: readCount(parameters, 'time'),
    }),
}
