import { useService, useStore } from '#/base/react'
import { AppLocalizations, type Sprintf } from './AppLocalizations'

/** `const sprintf = useSprintf()`, then `sprintf('Save')`. The view draws again when the language changes. */
export function useSprintf(): Sprintf {
  return useStore(useService(AppLocalizations), (state) => state.sprintf)
}
