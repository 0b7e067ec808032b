import { useSprintf } from '#/i18n/react'
import { BackIconPanel, BasePage } from '#/ui/page'
import { FeaturedAlbumsView } from './FeaturedAlbumsView'

/** The plaza on a page of its own. */
export function FeaturedAlbumsPage() {
  const sprintf = useSprintf()
  return (
    <BasePage title={sprintf('Featured')} leading={<BackIconPanel />} decoration="right">
      <FeaturedAlbumsView />
    </BasePage>
  )
}
