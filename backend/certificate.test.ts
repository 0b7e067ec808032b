import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { getCertificate } from './certificate'

test('phones keep trusting the same certificate until it has run out', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'certificate-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  onTestFinished(() => void vi.useRealTimers())
  const first = await getCertificate(folder)
  expect(await getCertificate(folder)).toEqual(first)
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 366 * 24 * 3600 * 1000 })
  const next = await getCertificate(folder)
  expect(next.cert).not.toBe(first.cert)
  expect(await getCertificate(folder)).toEqual(next)
})
