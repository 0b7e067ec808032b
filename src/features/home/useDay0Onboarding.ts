import { useEffect } from 'react'
import { useServices } from '#/base/react'
import { Day0OnboardingGate } from '#/model/intro/Day0OnboardingGate'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { Navigator } from '#/ui/navigator'

/** Asks the questions of the first day, if they are due. What a link asks for comes first. */
export function useDay0Onboarding() {
  const services = useServices()
  useEffect(() => {
    const hasPendingLink = services.get(DeepLinkService).state.pending !== null
    void Day0OnboardingGate.shouldShowOnHomeStart(hasPendingLink).then((isDue) => {
      if (isDue) void services.get(Navigator).navigateTo('/onboarding')
    })
  }, [services])
}
