import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useService, useStore } from '#/base/react'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { RecommendedAlbums } from '#/model/libraries/RecommendedAlbums'
import { IconButton } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { Icon, LineIcon, signs } from '#/ui/icon'
import { FixedWidthUnderlineIndicator, TabBar } from '#/ui/list'
import { Placeholders } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { AlbumCover } from '#/views/libraries/AlbumCover'
import { AlbumMark } from '#/views/libraries/AlbumMark'
import { openAlbum } from '#/views/libraries/openAlbum'
import styles from './HomeLearningLibrarySection.module.css'

const [own, plaza] = [0, 1]
/** Where the page of all libraries has the plaza. */
const plazaAddress = '/learning-library?initialTab=2'

/** The learner's libraries, and those of the plaza. */
export function HomeLearningLibrarySection() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const albums = useService(AlbumProvider)
  const recommended = useService(RecommendedAlbums)
  const { status, ids } = useStore(albums, (state) => state)
  const { status: plazaStatus, ids: plazaIds } = useStore(recommended, (state) => state)
  const [index, setIndex] = useState(own)
  useEffect(() => {
    void albums.refreshData()
    void recommended.refreshData()
  }, [albums, recommended])

  // Whoever has no library yet sees what there is, once for each time that the last one has gone.
  const hasSwitched = useRef(false)
  useEffect(() => {
    if (status !== 'ready') return
    if (ids.length > 0) hasSwitched.current = false
    else if (!hasSwitched.current && plazaIds.length > 0) {
      hasSwitched.current = true
      setIndex(plaza)
    }
  }, [status, ids, plazaIds])

  const isOwn = index === own
  const shownStatus = isOwn ? status : plazaStatus
  const create = () => void navigator.navigateTo('/editAlbum')
  const openAll = () => void navigator.navigateTo(isOwn ? '/learning-library' : plazaAddress)
  const shown = isOwn ? ids : plazaIds
  return (
    <section className={styles.section} aria-label={sprintf('Learning Library')}>
      <div className={styles.head}>
        <TabBar
          tabs={[sprintf('My Learning Library'), sprintf('Learning Plaza')]}
          index={index}
          onIndexChange={setIndex}
          layout="start"
          className={styles.tabs}
          indicator={<FixedWidthUnderlineIndicator width={14} />}
        />
        <IconButton label={sprintf('All libraries')} onClick={openAll}>
          <Icon name="more_horiz" />
        </IconButton>
      </div>
      {shownStatus === 'loading' ? (
        <Placeholders count={3} layout="strip" />
      ) : !isOwn && shownStatus === 'ready' && plazaIds.length === 0 ? (
        <p className={styles.none}>{sprintf('No recommendations yet')}</p>
      ) : (
        <ul key={index} className={`${styles.cards} ${CommonStyle.softSides}`}>
          {shown.map((id) => (
            <li key={id}>
              <AlbumCard id={id} showMarks={isOwn} />
            </li>
          ))}
          <li>
            {shownStatus === 'failed' ? (
              <ActionCard
                title={sprintf('Load failed, click to try again.')}
                icon={<Icon name="refresh" size={24} />}
                onTap={() => void (isOwn ? albums : recommended).refreshData()}
              />
            ) : isOwn ? (
              <ActionCard
                title={sprintf('Create Learning Library')}
                text={ids.length === 0 ? sprintf('Start organizing your learning content') : undefined}
                icon={<LineIcon path={signs.plus} size={24} />}
                onTap={create}
              />
            ) : (
              <ActionCard title={sprintf('More')} icon={<Icon name="more_horiz" size={24} />} onTap={openAll} />
            )}
          </li>
        </ul>
      )}
    </section>
  )
}

function AlbumCard({ id, showMarks }: { id: string; showMarks: boolean }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const localizations = useService(AppLocalizations)
  const album = useStore(useService(AlbumProvider), ({ albums }) => albums.get(id))
  if (!album) return null
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.card}`}
      onClick={() => void openAlbum(navigator, album)}
    >
      <AlbumCover url={album.coverImage} width="100%" height={90} />
      <span className={`${CommonStyle.clamped} ${styles.name}`}>
        <bdi>{localizations.text(album.name)}</bdi>
      </span>
      <span className={styles.facts}>
        {sprintf('%s articles', album.articleCount)}
        {showMarks && <AlbumMark album={album} size={12} />}
      </span>
    </button>
  )
}

interface ActionCardProps {
  title: string
  text?: string
  icon: ReactNode
  onTap: () => void
}

const ActionCard = ({ title, text, icon, onTap }: ActionCardProps) => (
  <button type="button" className={`${CommonStyle.pressable} ${styles.card} ${styles.action}`} onClick={onTap}>
    <span className={styles.sign}>{icon}</span>
    <span className={styles.title}>{title}</span>
    {text && <span className={styles.facts}>{text}</span>}
  </button>
)
