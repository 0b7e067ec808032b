import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { EmptyView } from '#/ui/list'
import { BackIconPanel, BasePage } from '#/ui/page'

/** Stands where a later feature will stand, and says so. */
export function NotBuiltPage({ title }: { title: TextKey }) {
  const sprintf = useSprintf()
  return (
    <BasePage title={sprintf(title)} leading={<BackIconPanel />} isTitleCentred>
      <EmptyView text={sprintf('This page is not built yet.')} />
    </BasePage>
  )
}
