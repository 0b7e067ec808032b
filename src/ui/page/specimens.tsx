/*
 * Two samples, each a button that opens one page through the `Navigator` service. The entries call
 * a hook, so they have to be rendered as components and not called as plain functions.
 */
import { useService } from '#/base/react'
import { Button, IconButton } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel } from './BackIconPanel'
import { BasePage } from './BasePage'
import { CloseIconPanel } from './CloseIconPanel'
import { NotFoundPage } from './NotFoundPage'

export const specimens = {
  BasePage: () => {
    const navigator = useService(Navigator)
    // Fills each slot named here at once, so that their places can be checked against one another.
    const page = (
      <BasePage
        title="A page with everything"
        leading={<BackIconPanel />}
        actions={<CloseIconPanel />}
        decoration="right"
        floatingButton={
          <IconButton label="Add">
            <Icon name="add_fill" size={44} />
          </IconButton>
        }
        bottomBar={<Button>{'Bottom bar'}</Button>}
      />
    )
    return <Button onClick={() => void navigator.pushNewPage(page)}>{'Open'}</Button>
  },

  NotFoundPage: () => {
    const navigator = useService(Navigator)
    return <Button onClick={() => void navigator.pushNewPage(<NotFoundPage />)}>{'Open'}</Button>
  },
}
