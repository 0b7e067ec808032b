import { HomeLearningLibrarySection } from './HomeLearningLibrarySection'
import { HomeLearningListHeader } from './HomeLearningListHeader'
import { HomeLearningListSection } from './HomeLearningListSection'

/** What there is to learn: the libraries, and the articles in the order and choice that the learner likes. */
export const HomeLearning = ({ stands }: { stands: (address: string) => boolean }) => (
  <>
    {stands('/learning-library') && <HomeLearningLibrarySection />}
    <section>
      <HomeLearningListHeader stands={stands} />
      <HomeLearningListSection stands={stands} />
    </section>
  </>
)
