export const toBase64 = (bytes: Uint8Array): string =>
  btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))

/** Fails when the text is no Base64. */
export const fromBase64 = (text: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(atob(text), (character) => character.charCodeAt(0))

/** Free text as a part of a route name: a JSON array of its UTF-8 bytes, free of the characters that split a name. */
export function utf8Encode(text: string): string {
  return JSON.stringify([...new TextEncoder().encode(text)])
}

/** Fails when the text is no such array. */
export function utf8Decode(text: string): string {
  const bytes: unknown = JSON.parse(text)
  if (!Array.isArray(bytes) || !bytes.every((byte) => Number.isInteger(byte) && byte >= 0 && byte <= 255))
    throw new TypeError('not an array of bytes')
  return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(new Uint8Array(bytes))
}

/** A text that isn't encoded comes back as it is. */
export function safeUtf8Decode(text: string): string {
  try {
    return utf8Decode(text)
  } catch {
    return text
  }
}
