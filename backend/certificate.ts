import { X509Certificate } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { generate } from 'selfsigned'

interface Certificate {
  readonly key: string
  readonly cert: string
}

/**
 * Browsers keep files, databases and the microphone from pages that came without encryption, unless they came from their
 * own machine. So a phone gets the app encrypted, with a certificate that it is asked to trust once: hence it is kept for
 * as long as it is valid.
 */
export async function getCertificate(folder: string): Promise<Certificate> {
  const file = join(folder, 'certificate.json')
  if (existsSync(file)) {
    const kept: Certificate = JSON.parse(readFileSync(file, 'utf8'))
    if (Date.parse(new X509Certificate(kept.cert).validTo) > Date.now()) return kept
  }
  const notAfterDate = new Date(Date.now() + 365 * 24 * 3600 * 1000)
  const { private: key, cert } = await generate([{ name: 'commonName', value: 'Tavrino' }], { notAfterDate })
  writeFileSync(file, JSON.stringify({ key, cert }), { mode: 0o600 })
  return { key, cert }
}
