import { Hono } from 'hono'
import type { Env } from '../answers'
import { filmStandIns } from '../films/standIns'
import { accounts } from './accounts'
import { articleFiles, articles } from './articles'
import { assets } from './assets'
import { coach } from './coach'
import { configurations } from './configurations'
import { data } from './data'
import { groups } from './groups'
import { invitations } from './invitations'
import { libraries, libraryCovers } from './libraries'
import { messages } from './messages'
import { newArticles } from './newArticles'
import { ping } from './ping'
import { push } from './push'
import { reports } from './reports'
import { share } from './share'
import { sharePages } from './sharePages'
import { signIn } from './signIn'
import { speech, speechFiles, voiceSamples } from './speech'
import { study } from './study'
import { texts } from './texts'
import { uploadGateway, uploads } from './uploads'
import { words } from './words'

/** Which subject answers under which service. A new subject gets a file beside this one and a line here. */
export const rest = new Hono<Env>()
  .route('/api', ping)
  .route('/api', configurations)
  .route('/api', accounts)
  .route('/api', coach)
  .route('/api', signIn)
  .route('/api', articles)
  .route('/api', newArticles)
  .route('/api', groups)
  .route('/api', invitations)
  .route('/api', libraries)
  .route('/api', push)
  .route('/api', reports)
  .route('/api', share)
  .route('/api', speech)
  .route('/api', study)
  .route('/api', texts)
  .route('/api', uploads)
  .route('/api', words)
  .route('/bff', messages)
  .route('/assets-host', speechFiles)
  .route('/assets-host', articleFiles)
  .route('/assets-host', libraryCovers)
  .route('/assets-host', assets)
  .route('/voices', voiceSamples)
  .route('/upload', uploadGateway)
  .route('/data', data)
  .route('/standins', filmStandIns)
  .route('/', sharePages)
