import type { Sprintf } from '#/i18n/AppLocalizations'
import { type AssessmentOffer, getOfferAction } from '#/model/assessment/AssessmentOffers'

/** What the learner can do, and how far it is. Nothing when there is nothing to do. */
export function describeOffer(sprintf: Sprintf, offer: AssessmentOffer): string | undefined {
  const { batch, eligibleWords, items } = offer
  const count = (isCounted: (result: string) => boolean) => items.filter(({ result }) => isCounted(result)).length
  switch (getOfferAction(offer)) {
    case 'start':
      return sprintf('Assess assessment batch', batch.length, eligibleWords.length)
    case 'continue':
      return sprintf(
        'Continue assessment',
        count((result) => result !== 'pending'),
        items.length,
      )
    case 'result':
      return sprintf(
        'Assessment result',
        count((result) => result === 'passed'),
        items.length,
      )
  }
}
