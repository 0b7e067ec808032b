/** What a text file says. Older Windows programs write in encodings of their own. Nothing when it is no text. */
export function decodeText(bytes: Uint8Array): string | undefined {
  const isWide = bytes[0] === 0xff && bytes[1] === 0xfe
  const text = isWide ? decodeAs('utf-16le', bytes) : (decodeAs('utf-8', bytes) ?? decodeOld(bytes))
  return text?.includes('\0') ? undefined : text
}

function decodeAs(encoding: string, bytes: Uint8Array): string | undefined {
  try {
    return new TextDecoder(encoding, { fatal: true }).decode(bytes)
  } catch {
    return undefined
  }
}

/** Of Western Windows, from byte 0x80 on. Node's decoder doesn't know them. */
const signs = '€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ'

function decodeOld(bytes: Uint8Array): string | undefined {
  const western = new TextDecoder('windows-1252').decode(bytes)
  // Chinese letters are pairs of such bytes, while those of "don’t" and "café" stand alone.
  if (/[\xa1-\xfe]{2}/.test(western)) return decodeAs('gb18030', bytes)
  return western.replace(/[\x80-\x9f]/g, (sign) => signs.charAt(sign.charCodeAt(0) - 0x80))
}
