import { useEffect } from 'react'
import { useServices } from '#/base/react'
import { onNetworkReturn } from '#/model/config/onNetworkReturn'
import { HomeLearningLibrarySection } from './HomeLearningLibrarySection'
import { HomeLearningListHeader } from './HomeLearningListHeader'
import { HomeLearningListSection } from './HomeLearningListSection'
import { refreshHome } from './refreshHome'

/** What there is to learn: the libraries, and the articles in the order and choice that the learner likes. */
export function HomeLearning() {
  const services = useServices()
  useEffect(() => onNetworkReturn(services, () => void refreshHome(services)), [services])
  return (
    <>
      <HomeLearningLibrarySection />
      <section>
        <HomeLearningListHeader />
        <HomeLearningListSection />
      </section>
    </>
  )
}
