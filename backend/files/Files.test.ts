import { describe, expect, test } from 'vitest'
import { Accounts } from '../accounts/Accounts'
import { Hosted } from '../hosted/Hosted'
import { openTestFiles } from '../testing'
import type { FileStore } from './FileStore'
import { Files, lend } from './Files'
import { ProjectStore } from './ProjectStore'

function openProject() {
  const { TAVRINO_DATA_URL: url = '', TAVRINO_DATA_SECRET: secretKey = '' } = process.env
  return new ProjectStore(new Hosted({ url, secretKey, publicKey: '' }))
}

const text = async (stream?: ReadableStream<Uint8Array>) => new Response(stream).text()

describe.each<[string, () => FileStore | undefined]>([
  ['on the disk', () => undefined],
  ['in the project', openProject],
])('files %s', (_, open) => {
  async function openFiles() {
    const { db, store, files } = await openTestFiles(open())
    const { id: accountId } = await new Accounts(db).ofDevice('phone')
    const isThere = (id = '') =>
      store.read(id, 0, 0).then(
        (stream) => stream.cancel().then(() => true),
        () => false,
      )
    return { db, store, files, accountId, isThere }
  }

  test('are read as a whole or in part, by all servers', async () => {
    const { db, store, files, accountId } = await openFiles()
    await files.put('a/tone.mp3', new Blob(['0123', '456789']), { accountId })
    const found = await new Files(db, store).find('a/tone.mp3')
    expect(found).toMatchObject({ name: 'a/tone.mp3', size: 10 })
    expect([await text(await found?.read()), await text(await found?.read(2, 4))]).toEqual(['0123456789', '234'])
    expect(found && (await lend(found, (blob) => blob.text()))).toBe('0123456789')
    await files.put('a/none', new Blob(), { accountId })
    expect(await text(await (await files.find('a/none'))?.read())).toBe('')
    expect((await files.list('a/t')).map(({ name }) => name)).toEqual(['a/tone.mp3'])
  })

  test('are there as a whole or not at all, and leave nothing behind', async () => {
    const { db, files, accountId, isThere } = await openFiles()
    async function* broken() {
      yield new Uint8Array(5)
      throw new Error('The line broke')
    }
    await expect(files.put('film', { size: 10, stream: broken }, { accountId })).rejects.toThrow()
    expect(await files.find('film')).toBeUndefined()

    await files.put('film', new Blob(['old']), { accountId })
    const old = await files.find('film')
    await files.put('film', new Blob(['new']), { accountId })
    await files.put('part', new Blob(['1']), { expiresAt: new Date() })
    const part = await files.find('part')
    // As if a server had ended before it wrote the row.
    const { id: nobody } = await new Accounts(db).ofDevice('other')
    await db.sql`delete from accounts where id = ${nobody}`
    await expect(files.put('late', new Blob(['late']), { accountId: nobody })).rejects.toThrow()
    const [late] = await db.sql<
      { id: string }[]
    >`select id from stray_files where remove_at > now() order by remove_at desc`
    expect([await isThere(old?.id), await isThere(part?.id), await isThere(late?.id)]).toEqual([true, true, true])

    await db.sql`update stray_files set remove_at = now()`
    await files.tidy()
    expect([await isThere(old?.id), await isThere(part?.id), await isThere(late?.id)]).toEqual([false, false, false])
    expect(await text(await (await files.find('film'))?.read())).toBe('new')

    const last = await files.find('film')
    await db.sql`delete from accounts where id = ${accountId}`
    await files.tidy()
    expect([await files.find('film'), await isThere(last?.id)]).toEqual([undefined, false])
    expect(await db.sql`select from stray_files`).toHaveLength(0)
  })
})
