import type { Services } from '#/base/Services'
import { StudyArticleProvider } from '#/model/articles/StudyArticleProvider'
import { ChatAgentProvider } from '#/model/chat/ChatAgentProvider'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { RecommendedAlbums } from '#/model/libraries/RecommendedAlbums'

/** Brings everything up to date that home shows. False when something couldn't be had. */
export async function refreshHome({ get }: Services): Promise<boolean> {
  const answers = await Promise.all([
    get(StudyArticleProvider).refreshData(),
    get(ArticleCategoryProvider).refreshData(),
    get(AlbumProvider).refreshData(),
    get(RecommendedAlbums).refreshData(),
    get(ChatAgentProvider).refreshData(),
  ])
  return !answers.includes(false)
}
