/*
 * Chooses between the player and an empty page by the number of sentences. The choice is made in a
 * component of its own because the player opens its handler on the first render, which must not
 * happen for an empty list.
 */
import { useSprintf } from '#/i18n/react'
import type { SentencePlayerParams } from '#/model/sentences/SentencePlayerParams'
import { EmptyView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { SentencePlayer } from './SentencePlayer'

/** The learner's sentences as a course for the ear, card after card. */
export function SentencePlayerPage(params: SentencePlayerParams) {
  const sprintf = useSprintf()
  if (params.sentences.length > 0) return <SentencePlayer {...params} />
  return (
    <BasePage title={sprintf('Sentence Player')} leading={<BackIconPanel />} decoration="right">
      <EmptyView text={sprintf('No sentences to play')} />
    </BasePage>
  )
}
