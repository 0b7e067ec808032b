import { useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { ArticleMedia } from '#/model/articles/ArticleMedia'
import { GroupPanel, ItemTile } from '#/ui/panel'
import styles from './ArticleCreateMethodDialog.module.css'
import { ArticleMakingSettings } from './ArticleMakingSettings'
import { ArticleIcon } from './articleIcons'

export type ArticleCreateMethod = 'text' | 'story' | 'photo' | 'document' | 'media' | 'film'

const methods: readonly {
  readonly value: ArticleCreateMethod
  readonly title: TextKey
  readonly subtitle: TextKey
  readonly icon: Parameters<typeof ArticleIcon>[0]['name']
}[] = [
  { value: 'text', title: 'Write & Learn', subtitle: 'Type or paste a text', icon: 'text' },
  { value: 'story', title: 'Story', subtitle: 'Choose a hero and a place', icon: 'story' },
  { value: 'photo', title: 'Photo of a text', subtitle: 'A page of a book, a sign, a letter', icon: 'camera' },
  {
    value: 'document',
    title: 'Document',
    subtitle: 'PDF or text; a long one becomes several articles',
    icon: 'document',
  },
  { value: 'media', title: 'Audio or video', subtitle: 'From this phone, to study sentence by sentence', icon: 'film' },
  { value: 'film', title: 'Film from the web', subtitle: 'Paste its address on YouTube or Bilibili', icon: 'link' },
]

interface ArticleCreateMethodDialogProps {
  /** All of them, unless the learner has said more already. */
  offered?: readonly ArticleCreateMethod[]
  onChoose: (method: ArticleCreateMethod) => void
}

/** The ways to a new article, and how it shall be. */
export function ArticleCreateMethodDialog({ offered, onChoose }: ArticleCreateMethodDialogProps) {
  const sprintf = useSprintf()
  const { isYouTubeOffered } = useService(ArticleMedia)
  const shown = methods.filter(({ value }) => !offered || offered.includes(value))
  return (
    <div className={styles.methods}>
      <GroupPanel padding={0}>
        {shown.map(({ value, title, subtitle, icon }) => (
          <ItemTile
            key={value}
            title={sprintf(title)}
            subtitle={sprintf(value === 'film' && !isYouTubeOffered ? 'Paste its address on Bilibili' : subtitle)}
            leading={<ArticleIcon name={icon} />}
            onTap={() => onChoose(value)}
          />
        ))}
      </GroupPanel>
      <ArticleMakingSettings />
    </div>
  )
}
