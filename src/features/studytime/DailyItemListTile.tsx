import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import type { DailyDetailItem } from '#/model/studytime/DailyDetail'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon, type IconName } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { openAlbum } from '#/views/libraries/openAlbum'
import styles from './TodayDataPage.module.css'

const types: Readonly<Record<string, { readonly name: TextKey; readonly icon: IconName }>> = {
  word: { name: 'study.Words', icon: 'tabGlossary' },
  sentence: { name: 'Sentences', icon: 'articleKnowledge' },
  article: { name: 'Articles', icon: 'articleCount' },
  chat: { name: 'AI Chat', icon: 'chat' },
}

interface DailyItemListTileProps {
  item: DailyDetailItem
  /** The app named it, so its name is a text of the interface. */
  isDefaultBook: boolean
}

/** A book, an article or a chat of today, and how long it took. An article leads to its library. */
export function DailyItemListTile({ item, isDefaultBook }: DailyItemListTileProps) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { resourceType, resourceId, resourceTitle, resourceSubtitle, albumId, albumName, durationMs } = item
  const type = types[resourceType]
  const typeName = type ? sprintf(type.name) : resourceType
  const title = isDefaultBook ? sprintf(resourceTitle as TextKey) : resourceTitle
  const albumOfArticle = resourceType === 'article' ? albumId : null

  return (
    <li className={albumOfArticle === null ? styles.item : `${CommonStyle.pressable} ${styles.item}`}>
      <div className={styles.texts}>
        <h3>
          <bdi>{title || typeName}</bdi>
        </h3>
        <p>
          <Icon name={type?.icon ?? 'collect'} size={14} />
          <span>{resourceSubtitle || typeName}</span>
        </p>
        {albumOfArticle !== null && (
          <button type="button" onClick={() => void openAlbum(navigator, { id: albumOfArticle }, resourceId)}>
            {albumName?.trim() ? sprintf('From “%s”', albumName.trim()) : sprintf('From a learning library')}
          </button>
        )}
      </div>
      <bdi className={styles.duration}>
        {durationMs < 60_000 ? '< 1' : Math.floor(durationMs / 60_000)} {sprintf('unit.min')}
      </bdi>
    </li>
  )
}
