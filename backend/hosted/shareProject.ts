import { startProject } from './startProject'

/** Gives a whole test run one hosted project, since a new database takes seconds. Its learners keep tests apart. */
export default async function shareProject() {
  const { url, databaseUrl, secretKey, close } = await startProject()
  process.env.TAVRINO_DATA_URL = url
  process.env.TAVRINO_DATABASE_URL = databaseUrl
  process.env.TAVRINO_DATA_SECRET = secretKey
  return async () => close?.()
}
