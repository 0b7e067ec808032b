import { useState } from 'react'
import { useBusy, useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { EnhancedAIService } from '#/model/aimodels/EnhancedAIService'
import { ArticleCreation } from '#/model/articles/ArticleCreation'
import { Button, Chips, WordCountTextField } from '#/ui/controls'
import { useLeaveQuestion } from '#/ui/dialog'
import { Navigator, useRoute } from '#/ui/navigator'
import { BasePage, CloseIconPanel } from '#/ui/page'
import { ArticleMakingSettings } from '#/views/articles/ArticleMakingSettings'
import styles from './CreateArticlePage.module.css'

const themes = { friendship: 'Friendship', adventure: 'Adventure', mystery: 'Mystery' } as const satisfies Record<
  string,
  TextKey
>

/** Where a learner wishes for a story. The page closes with the article that it becomes. */
export function CreateStoryPage() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { id } = useRoute()
  const creation = useService(ArticleCreation)
  const ownAI = useService(EnhancedAIService)
  const [wish, setWish] = useState({ character: '', place: '', twist: '', theme: 'friendship' as keyof typeof themes })
  const [isCreating, whileCreating] = useBusy()
  useLeaveQuestion([wish.character, wish.place, wish.twist].some(Boolean))

  const create = async () => {
    void ownAI.initialize() // none of its models can write yet, so nobody waits for it
    const answer = await whileCreating(creation.createArticleByAI({ ...wish, other: '', length: '150' }))
    if (!answer.ok) return
    navigator.close(id, answer.value)
  }
  const field = (name: 'character' | 'place' | 'twist', label: TextKey, example: string) => (
    // It grows with its hint, which large letters make longer than a line.
    <WordCountTextField
      value={wish[name]}
      label={sprintf(label)}
      hintText={sprintf('e.g. %s', example)}
      showCounter={false}
      maxLength={80}
      onChange={(text) => setWish({ ...wish, [name]: text.replaceAll('\n', ' ') })}
    />
  )
  return (
    <BasePage title={sprintf('Story')} leading={<CloseIconPanel />} decoration="right" isResizedForKeyboard>
      <div className={styles.page}>
        {field('character', 'Who is it about?', 'a brave little cat')}
        {field('place', 'Where does it happen?', 'London')}
        {field('twist', 'A surprise at the end (optional)', 'the cat can fly')}
        <Chips
          caption={sprintf('What kind of story?')}
          values={Object.keys(themes) as (keyof typeof themes)[]}
          chosen={wish.theme}
          label={(theme) => sprintf(themes[theme])}
          onChoose={(theme) => setWish({ ...wish, theme })}
        />
        <ArticleMakingSettings />
        <Button isBusy={isCreating} onClick={() => void create()}>
          {sprintf('Create article')}
        </Button>
      </div>
    </BasePage>
  )
}
