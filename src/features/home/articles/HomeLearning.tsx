import { HomeLearningListHeader } from './HomeLearningListHeader'
import { HomeLearningListSection } from './HomeLearningListSection'

/** What the learner is at: the articles, in the order and choice that the learner likes. */
export const HomeLearning = ({ stands }: { stands: (address: string) => boolean }) => (
  <section>
    <HomeLearningListHeader stands={stands} />
    <HomeLearningListSection stands={stands} />
  </section>
)
