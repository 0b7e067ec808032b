import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'
import { IntroWelcomePage } from './IntroWelcomePage'

const IntroProgressFlowPage = lazyPage(() => import('./IntroProgressFlowPage'), 'IntroProgressFlowPage')
const Day0OnboardingPage = lazyPage(() => import('./Day0OnboardingPage'), 'Day0OnboardingPage')

export const introRoutes: Routes = {
  '/welcome': () => createElement(IntroWelcomePage),
  '/welcome/questions': () => createElement(IntroProgressFlowPage),
  '/onboarding': () => createElement(Day0OnboardingPage),
}
