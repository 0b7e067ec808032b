import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const LoginPage = lazyPage(() => import('./LoginPage'), 'LoginPage')
const PasskeyLoginPage = lazyPage(() => import('./PasskeyLoginPage'), 'PasskeyLoginPage')
const AccountPage = lazyPage(() => import('./AccountPage'), 'AccountPage')

/** All else opens from these, since it needs an address, a code or a password that no link may hold. */
export const accountRoutes: Routes = {
  '/login': () => createElement(LoginPage),
  '/login/username': () => createElement(PasskeyLoginPage),
  '/account': () => createElement(AccountPage),
}
