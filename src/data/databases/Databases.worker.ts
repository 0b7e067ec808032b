/*
 * Opens the databases inside the worker and serves them to the page. The same port carries calls
 * the other way: for the password, for files and for lines of the log.
 */
import { appLogger } from '#/base/log'
import { type Port, remote, serve } from '#/platform/remote'
import type { Page } from './Databases'
import { DatabaseFiles } from './engine/DatabaseFiles'
import { LocalDatabases } from './LocalDatabases'

const port = self as unknown as Port
const page = remote<Page>(port)

appLogger.subscribe(() => {
  const { level, text } = appLogger.history.at(-1) ?? { level: 'debug', text: '' }
  void page.log(level, text)
})

const open = async () => new LocalDatabases(await DatabaseFiles.start(), page, await page.getDictionaryPassword())

serve(port, open())
