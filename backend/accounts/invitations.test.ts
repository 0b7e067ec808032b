import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { Invitations } from './Invitations'

test('a guest counts once, for the first host, and nobody is their own guest', () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrino-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const file = join(folder, 'invitations.json')
  const invitations = new Invitations(file)
  const [anna, ben] = [invitations.codeOf('anna'), invitations.codeOf('ben')]
  expect(invitations.codeOf('anna')).toBe(anna)

  for (const [guest, code] of [
    ['cleo', anna.toLowerCase()],
    ['cleo', anna],
    ['cleo', ben],
    ['anna', anna],
    ['dora', 'NOBODY'],
  ] as const)
    invitations.accept(guest, code)
  const saved = new Invitations(file)
  expect(saved.guestsOf('anna')).toEqual(['cleo'])
  expect(saved.guestsOf('ben')).toEqual([])

  saved.moveInto('ben', 'anna') // has a code already
  expect(saved.codeOf('anna')).toBe(anna)
  saved.accept('emil', ben)
  expect(new Invitations(file).guestsOf('anna')).toEqual(['cleo', 'emil'])

  saved.forget('cleo')
  expect(saved.guestsOf('anna')).toEqual(['emil'])
})
