import { networkInterfaces } from 'node:os'
import { join } from 'node:path'
import { builtFolder, ensureApp } from './build'
import { startBackend } from './server'
import { languageServers, mailServer, placeOfFiles, root } from './settings'

const isLive = process.argv.includes('--dev')
const port = Number(process.env.PORT || 8390)
const host = process.env.HOST || '127.0.0.1'
const isOnlyHere = ['127.0.0.1', 'localhost', '::1'].includes(host)

if (!isLive) await ensureApp()
try {
  const backend = await startBackend({
    port,
    host,
    // Browsers keep what they know of an account apart by port, too.
    folder: join(root, '.data', String(port)),
    filesAt: placeOfFiles(),
    app: builtFolder,
    isLive,
    isSecure: !isOnlyHere,
    languageServers: languageServers(),
    mailServer: mailServer(),
    isOfTest: false,
  })
  console.log(`Tavrino: ${backend.url}`)
  const addresses = Object.values(networkInterfaces()).flatMap((all) => all ?? [])
  const outside = addresses.find(({ family, internal }) => family === 'IPv4' && !internal)?.address
  if (isOnlyHere) console.log('For a phone in the same network: HOST=0.0.0.0 npm start')
  else if (outside) {
    console.log(`On a phone in the same network: https://${outside}:${port}`)
    console.log('Its browser warns of an unknown certificate, made here: go on to the page all the same.')
  }

  // Work that goes on behind an answer may fail, for example when the disk is full: everybody else goes on learning.
  process.on('unhandledRejection', (error) => console.error('Nobody was told of this failure:', error))
  const end = () => void backend.close().then(() => process.exit(0))
  process.once('SIGINT', end).once('SIGTERM', end)
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
  console.error(`Port ${port} is taken. Stop what runs there, or choose another port: PORT=${port + 1} npm start`)
  process.exit(1)
}
