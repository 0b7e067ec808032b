/*
 * Runs `cLaunchUrl` with a device and a toast that write into one list, so each row also proves
 * that nothing else happened.
 */
import { expect, test } from 'vitest'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { LinkLauncher } from './LinkLauncher'

test.each([
  [' https://a.b', ['opened https://a.b']],
  ['otherapp://a', ['Nothing here can open otherapp://a']],
  ['www.a.b', ['Nothing here can open www.a.b']],
  ['https://[a', ['Invalid link: https://[a']],
])('the link "%s" to the outside ends in %j', async (link, end) => {
  const events: string[] = []
  // `push` returns the new length, so this part is true.
  const open = async (address: string) => address.startsWith('https:') && events.push(`opened ${address}`) > 0
  const showToast = (message: string) => events.push(message)
  await new LinkLauncher({ open }, { showToast }, new AppLocalizations(async () => '{}')).cLaunchUrl(link)
  expect(events).toEqual(end)
})
