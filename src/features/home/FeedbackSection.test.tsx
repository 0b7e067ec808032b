import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { feedbackSchema } from '#/model/config/Feedback'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { renderStack } from '#/ui/testing/renderStack'
import { LinkLauncher } from '#/ui/toast'
import { FeedbackSection } from './FeedbackSection'

test('an entry that leads nowhere is read, not tapped', async () => {
  const { services, navigator } = await renderStack(null)
  const entries = [{ name: 'Answers within a day' }, { name: 'Help', url: 'https://a.test' }]
  const feedBack = entries.map((entry) => parse(feedbackSchema, entry))
  const profile = { state: { appConfigInfo: { feedBack } }, subscribe: () => () => {} }
  services
    .add(ProfileStore, () => profile as unknown as ProfileStore)
    .add(DeepLinkService, () => ({}) as DeepLinkService)
    .add(LinkLauncher, () => ({}) as LinkLauncher)
  navigator.open({ content: <FeedbackSection /> })
  await expect.element(page.getByText('Answers within a day')).toBeVisible()
  await expect.element(page.getByRole('button')).toHaveTextContent('Help') // the only one
})
