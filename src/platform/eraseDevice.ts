/** Deletes everything that the app keeps on this device: preferences, secrets, files and databases. */
export async function eraseDevice(): Promise<void> {
  localStorage.clear()
  const databases = await indexedDB.databases()
  for (const { name } of databases) if (name) indexedDB.deleteDatabase(name)
  const folder = await navigator.storage.getDirectory()
  const removals: Promise<void>[] = []
  for await (const name of folder.keys()) removals.push(folder.removeEntry(name, { recursive: true }))
  await Promise.all(removals)
}
