/*
 * Draws the page for a route name that matches nothing, with two ways out: the back button closes
 * just this page, while the button below the message leads home.
 */
import { useSprintf } from '#/i18n/react'
import { EmptyView } from '#/ui/loading/EmptyView'
import { BackIconPanel } from './BackIconPanel'
import { BasePage } from './BasePage'
import { HomeButton } from './HomeButton'

const notFound = '404'

/** Stands in for a page that no route leads to. */
export function NotFoundPage() {
  const sprintf = useSprintf()
  return (
    <BasePage title={notFound} leading={<BackIconPanel />} isTitleCentred>
      <EmptyView isSearch text={sprintf('This page could not be opened')} hint={sprintf('This link no longer works')}>
        <HomeButton />
      </EmptyView>
    </BasePage>
  )
}
