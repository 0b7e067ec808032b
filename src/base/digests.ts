import { md5, sha1 } from '@noble/hashes/legacy.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js'
import { fromBase64, toBase64 } from './encoding'

/** 32 hexadecimal digits: the name of a cached file, the mark of an unchanged request. No protection for a secret. */
export const generateMd5 = (text: string): string => bytesToHex(md5(utf8ToBytes(text)))

/** 40 hexadecimal digits: the mark of a version. No protection for a secret. */
export const generateSha1 = (text: string): string => bytesToHex(sha1(utf8ToBytes(text)))

/** 64 hexadecimal digits, worked out piece by piece, so that a film needn't fit into memory. */
export const sha256OfFile = (file: Blob): Promise<string> => digestFile(file, sha256.create())

/** 32 hexadecimal digits, by which a file is known again. */
export const md5OfFile = (file: Blob): Promise<string> => digestFile(file, md5.create())

async function digestFile(file: Blob, hash: { update(piece: Uint8Array): unknown; digest(): Uint8Array }) {
  for await (const piece of file.stream()) hash.update(piece)
  return bytesToHex(hash.digest())
}

function toUuid(digest: Uint8Array, version: number): string {
  const bytes = digest.slice(0, 16)
  const mark = (index: number, keep: number, set: number) => {
    bytes[index] = ((bytes[index] ?? 0) & keep) | set
  }
  mark(6, 0x0f, version << 4)
  mark(8, 0x3f, 0x80)
  return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

/** The same text always gives the same identifier, in the form of a random UUID. */
export const generateUuidFromString = (text: string): string => toUuid(sha256(utf8ToBytes(text)), 4)

const urlNamespace = hexToBytes('6ba7b8119dad11d180b400c04fd430c8')

/** The identifier that the standard gives a name (version 5, for URLs): other programs work out the same. */
export const generateNamedUuid = (name: string): string =>
  toUuid(sha1(new Uint8Array([...urlNamespace, ...utf8ToBytes(name)])), 5)

/** Base64 of the encrypted text; empty when it can't be done. */
export async function aesEncrypt(text: string, keyText: string): Promise<string> {
  try {
    const { key, algorithm } = await aesKey(keyText, 'encrypt')
    const sealed = await crypto.subtle.encrypt(algorithm, key, new TextEncoder().encode(text))
    return toBase64(new Uint8Array(sealed))
  } catch {
    return ''
  }
}

/** The text that `aesEncrypt` made unreadable; empty when the key or the text is wrong. */
export async function aesDecrypt(sealedText: string, keyText: string): Promise<string> {
  if (sealedText === '') return ''
  try {
    const { key, algorithm } = await aesKey(keyText, 'decrypt')
    const text = await crypto.subtle.decrypt(algorithm, key, fromBase64(sealedText))
    return new TextDecoder('utf-8', { ignoreBOM: true }).decode(text)
  } catch {
    return ''
  }
}

/** Key and starting block are the two halves of the key text's MD5, as texts. */
async function aesKey(keyText: string, use: 'encrypt' | 'decrypt') {
  const halves = new TextEncoder().encode(generateMd5(keyText))
  const algorithm = { name: 'AES-CBC', iv: halves.slice(16) }
  return { algorithm, key: await crypto.subtle.importKey('raw', halves.slice(0, 16), 'AES-CBC', false, [use]) }
}
