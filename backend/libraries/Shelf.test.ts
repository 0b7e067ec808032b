/*
 * Checks the shelves against a test database: what happens when requests overlap, and what becomes
 * of an account's lists when accounts are joined or deleted. Shelf and Accounts work on the same
 * database, so a change made through one is read back through the other.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { Accounts } from '../accounts/Accounts'
import { openTestDatabase } from '../testing'
import { type Group, type Library, Shelf } from './Shelf'

test('what several requests change in a library at once is all there', async () => {
  const db = await openTestDatabase()
  const libraries = new Shelf<Library>(db, 'library')
  const { id: owner } = await new Accounts(db).ofDevice('phone')
  const facts = { name: 'Travel', description: null, coverImage: null, document: null }
  // The same empty library is asked for twice at once. The lock for its owner makes one call wait,
  // and that one then finds the library of the other and returns it.
  const [library] = await Promise.all([libraries.add(owner, facts), libraries.add(owner, facts)])
  expect(await libraries.list(owner)).toEqual([library.id])

  const ids = Array.from({ length: 8 }, () => randomUUID())
  // Each id is sent twice but may arrive only once. Which request comes first is open, so the ids
  // are compared sorted.
  await Promise.all(ids.map((id) => libraries.addArticles(library, [id, id])))
  expect((await libraries.find(library.id))?.articleIds.toSorted()).toEqual(ids.toSorted())
  // Either order ends the same: the first two ids are gone, and the rest stand as arrange wants
  // them.
  await Promise.all([libraries.arrange(library, ids.slice(1)), libraries.removeArticles(library, ids.slice(0, 2))])
  expect((await libraries.find(library.id))?.articleIds).toEqual(ids.slice(2))

  await libraries.addPieces(library, ['One.', 'Two.', 'Three.'])
  const taken = await Promise.all([libraries.takePieces(library, 1), libraries.takePieces(library, 2)])
  expect(taken.flat().toSorted()).toEqual(['One.', 'Three.', 'Two.'])
})

test('an account that joins another one brings its groups along, and takes them with it when it is deleted', async () => {
  const db = await openTestDatabase()
  const groups = new Shelf<Group>(db, 'group')
  const accounts = new Accounts(db)
  const [phone, named] = [await accounts.ofDevice('phone'), await accounts.ofDevice('tablet')]
  const own = await groups.add(phone.id, { name: 'Own' })
  const other = await groups.add(named.id, { name: 'Other' })
  const [published, last] = [randomUUID(), randomUUID()]
  for (const id of [published, last]) await groups.collect(named.id, id)
  await groups.collect(phone.id, published)
  await accounts.moveInto(named, phone)
  // Both accounts had collected the published one, yet it is in the joined list once.
  expect((await groups.list(phone.id)).toSorted()).toEqual([own.id, other.id, published, last].toSorted())
  await groups.order(phone.id, [last, other.id])
  // The two that aren't named follow in the order they had before.
  expect(await groups.list(phone.id)).toEqual([last, other.id, own.id, published])

  await accounts.remove(phone)
  for (const table of ['shelf_items', 'shelf_places'])
    expect(await db.sql`select from ${db.sql(table)}`).toHaveLength(0)
})
