/*
 * Taps a channel of each sort and checks where it leads. A link can end in three ways: through the
 * deep link service, through the launcher or on the navigator's stack, and the test gathers all
 * three into one list.
 */
import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { utf8Encode } from '#/base/encoding'
import { type Feedback, feedbackSchema } from '#/model/config/Feedback'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { FakePreferences } from '#/platform/Preferences'
import { renderStack } from '#/ui/testing/renderStack'
import { LinkLauncher } from '#/ui/toast'
import { useOpenChannel } from './useOpenChannel'

const web = 'https://a.test/?b=1'

function Channel({ channel }: { channel: Feedback }) {
  const openChannel = useOpenChannel()
  return (
    <button type="button" onClick={() => openChannel(channel)}>
      Open
    </button>
  )
}

// Each row holds a title, the raw entry and the expected place. The inner page's address begins
// with a space and its method has capitals, which shows that the hook trims the one and ignores
// case in the other.
test.each([
  ['a link into the app', { url: 'tavrino://about', method: 'webview' }, '/about'],
  [
    'a page to show inside',
    { name: 'A', url: ` ${web}`, method: 'WebView' },
    `/web?title=${utf8Encode('A')}&url=${utf8Encode(web)}`,
  ],
  ['any other link', { url: web, method: 'link' }, `outside ${web}`],
  ['a code to scan', { qrUrl: web }, '/contact-us'],
])('%s opens at its place', async (_, entry, place) => {
  const { services, navigator } = await renderStack(null)
  const opened: string[] = []
  const links = new DeepLinkService(
    { navigateTo: (name) => opened.push(name), popToRouteOrNavigate: () => {} },
    { devModeEnable: false },
    [],
    new FakePreferences(),
  )
  // The prefix tells an address opened outside from a route inside.
  const cLaunchUrl = async (address: string) => void opened.push(`outside ${address}`)
  services.add(DeepLinkService, () => links).add(LinkLauncher, () => ({ cLaunchUrl }) as LinkLauncher)
  // Opened only now because the hook asks for its services while rendering, and they have just
  // been added.
  navigator.open({ content: <Channel channel={parse(feedbackSchema, entry)} /> })
  await page.getByRole('button', { name: 'Open' }).click()
  await expect.poll(() => [...opened, navigator.stack.at(-1)?.settings.name]).toContain(place)
})
