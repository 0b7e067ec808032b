import { type FormEvent, useEffect, useState } from 'react'
import { logHandle } from '#/base/log'
import { useBusy, useFileAddress, useIsMounted, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AlbumProvider } from '#/model/libraries/AlbumProvider'
import { AlbumRepository } from '#/model/libraries/AlbumRepository'
import type { ArticleAlbum } from '#/model/libraries/ArticleAlbum'
import { shrinkImage } from '#/platform/shrinkImage'
import { Button } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import { useLeaveQuestion } from '#/ui/dialog'
import { Arrow } from '#/ui/icon'
import { Spinner, StatusView } from '#/ui/loading'
import { Navigator, useIsOnTop, useRoute } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Toasts } from '#/ui/toast'
import { AlbumCover } from '#/views/libraries/AlbumCover'
import { useImagePicker } from '#/views/pictures/useImagePicker'
import styles from './AlbumCreatePage.module.css'
import { LimitedField } from './LimitedField'

const coverLimits = { width: 1200, height: 1200, quality: 0.85 }
const longestName = 50
const longestDescription = 500

/** Makes a new library, or changes one. Closes with its id. */
export function AlbumCreatePage({ id }: { id?: string }) {
  const sprintf = useSprintf()
  const provider = useService(AlbumProvider)
  const album = useStore(provider, ({ albums }) => (id === undefined ? undefined : albums.get(id)))
  const [isLost, setLost] = useState(false)
  const isKnown = id === undefined || album !== undefined
  const find = async () => {
    setLost(false)
    if (id !== undefined) setLost(!(await provider.refreshAlbumInfo(id)).ok)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: only at the beginning, for a page that was loaded anew
  useEffect(() => void (isKnown || find()), [])
  return (
    <BasePage
      title={sprintf(id === undefined ? 'Create Learning Library' : 'Edit Learning Library')}
      leading={<BackIconPanel />}
      isResizedForKeyboard
    >
      <StatusView status={isKnown ? 'ready' : isLost ? 'failed' : 'loading'} onRetry={() => void find()}>
        <AlbumForm album={album} />
      </StatusView>
    </BasePage>
  )
}

function AlbumForm({ album }: { album: ArticleAlbum | undefined }) {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { id: routeId } = useRoute()
  const isOnTop = useIsOnTop()
  const provider = useService(AlbumProvider)
  const repository = useService(AlbumRepository)
  const { showToast } = useService(Toasts)
  const [name, setName] = useState(album?.name ?? '')
  const [description, setDescription] = useState(album?.description ?? '')
  const { cover, preview, chooseCover } = useCoverChoice()
  const [isProcessing, whileProcessing] = useBusy()
  const isMounted = useIsMounted()
  useLeaveQuestion(cover !== undefined || name !== (album?.name ?? '') || description !== (album?.description ?? ''))
  const isComplete = name.trim() !== '' && description.trim() !== ''

  const save = async () => {
    const coverImage = cover ? await repository.uploadCover(cover) : (album?.coverImage ?? undefined)
    if (cover && !coverImage) return showToast(sprintf('Failed to upload cover image'))
    const texts = { name: name.trim(), description: description.trim(), ...(coverImage && { coverImage }) }
    const id = album ? (await provider.updateAlbum(album, texts)) && album.id : (await provider.createAlbum(texts))?.id
    if (!id || !isMounted.current) return
    showToast(sprintf(album ? 'Update learning library successfully' : 'Create learning library successfully'))
    if (album) navigator.close(routeId, true)
    else if (isOnTop()) void navigator.navigateTo(`/album?id=${encodeURIComponent(id)}`, { replace: true })
  }
  const submit = async (event: FormEvent) => {
    event.preventDefault()
    if (!isProcessing && isComplete) await whileProcessing(save())
  }
  return (
    <form className={styles.form} onSubmit={(event) => void submit(event)}>
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.card} ${styles.cover}`}
        disabled={isProcessing}
        onClick={() => void chooseCover()}
      >
        <span>{sprintf('album_create.Cover')}</span>
        <AlbumCover url={preview ?? album?.coverImage ?? null} width={60} height={60} />
        <Arrow size={12} />
      </button>
      <div className={styles.card}>
        <Label>{sprintf('album_create.Name')}</Label>
        <LimitedField
          label={sprintf('album_create.Name')}
          hintText={sprintf('Please enter name')}
          value={name}
          onChange={setName}
          limit={longestName}
          onBeyond={() => showToast(sprintf('Name cannot exceed %s characters', longestName))}
        />
      </div>
      <div className={styles.card}>
        <Label>{sprintf('album_create.Description')}</Label>
        <LimitedField
          label={sprintf('album_create.Description')}
          hintText={sprintf('Please enter description')}
          value={description}
          onChange={setDescription}
          limit={longestDescription}
          onBeyond={() => showToast(sprintf('Description cannot exceed %s characters', longestDescription))}
          isMultiline
        />
      </div>
      <Button type="submit" disabled={!isComplete || isProcessing}>
        {isProcessing && <Spinner size={18} />}
        {sprintf(isProcessing ? 'Processing...' : album ? 'Save' : 'Done')}
      </Button>
    </form>
  )
}

const Label = ({ children }: { children: string }) => (
  <span aria-hidden="true">
    {children} <span className={styles.required}>{'*'}</span>
  </span>
)

function useCoverChoice() {
  const sprintf = useSprintf()
  const pick = useImagePicker()
  const { showToast } = useService(Toasts)
  const [cover, setCover] = useState<File>()
  const preview = useFileAddress(cover)

  const chooseCover = async () => {
    const picture = await pick(sprintf('album_create.Cover'))
    if (!picture) return
    try {
      setCover(await shrinkImage(picture, coverLimits))
    } catch (exception) {
      logHandle(exception, 'A cover can’t be read')
      showToast(sprintf('This picture can’t be read.'))
    }
  }
  return { cover, preview, chooseCover }
}
