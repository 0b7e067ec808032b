import { expect, test } from 'vitest'
import { openTestDatabase } from '../testing'
import { type Account, Accounts } from './Accounts'
import { Invitations } from './Invitations'

test('a guest counts once, for the first host, and nobody is their own guest', async () => {
  const db = await openTestDatabase()
  const [accounts, invitations] = [new Accounts(db), new Invitations(db)]
  const open = (name: string) => accounts.ofEmail(`${name}@example.com`)
  const [anna, ben, cleo, dora, emil] = [
    await open('anna'),
    await open('ben'),
    await open('cleo'),
    await open('dora'),
    await open('emil'),
  ]
  const [code = '', ...same] = await Promise.all([1, 2, 3].map(() => invitations.codeOf(anna)))
  expect(same).toEqual([code, code])
  const other = await invitations.codeOf(ben)

  const come = async (guest: Account, by: string) => {
    await invitations.accept(guest, by)
    return [await invitations.countGuests(anna), await invitations.countGuests(ben)]
  }
  expect(await come(cleo, ` ${code.toLowerCase()}`)).toEqual([1, 0])
  for (const [guest, by] of [
    [cleo, code],
    [cleo, other],
    [anna, code],
    [dora, 'NOBODY'],
  ] as const)
    expect(await come(guest, by)).toEqual([1, 0])

  // Ben's account becomes Anna's, which has a code already. Those who come by his are her guests.
  await accounts.moveInto(ben, anna)
  expect(await invitations.codeOf(anna)).toBe(code)
  expect(await come(emil, other)).toEqual([2, 0])

  await accounts.remove(cleo)
  expect(await invitations.countGuests(anna)).toBe(1)
  await accounts.remove(anna)
  expect(await come(emil, await invitations.codeOf(dora))).toEqual([0, 0])
  expect(await invitations.countGuests(dora)).toBe(0) // who has come once is nobody else's guest
})

test('a guest, and those who came, follow an account into another one', async () => {
  const db = await openTestDatabase()
  const [accounts, invitations] = [new Accounts(db), new Invitations(db)]
  const open = (name: string) => accounts.ofEmail(`${name}@example.com`)
  const [host, named, guest] = [await open('host'), await open('named'), await open('guest')]
  const device = await accounts.ofDevice('phone')
  await invitations.accept(named, await invitations.codeOf(host))
  await invitations.accept(guest, await invitations.codeOf(named))
  await invitations.accept(device, await invitations.codeOf(named)) // their own second phone
  await accounts.moveInto(named, device)
  expect(await invitations.countGuests(device)).toBe(1)
  await accounts.moveInto(guest, await accounts.ofDevice('tablet'))
  expect(await invitations.countGuests(await accounts.present(named))).toBe(1)
})
