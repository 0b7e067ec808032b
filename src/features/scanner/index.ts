/*
 * Ties the scanner's path to its page, whose code is imported only on demand.
 */
import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const QrScannerPage = lazyPage(() => import('./QrScannerPage'), 'QrScannerPage')

export const scannerRoutes: Routes = { '/qr-scanner': () => createElement(QrScannerPage) }
