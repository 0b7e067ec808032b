export const Day0OnboardingGate = {
  /** Whether home opens the questions of the first day. It never does at present: the first run asks nearly the same. */
  shouldShowOnHomeStart: async (_hasPendingLink: boolean) => false,
}
