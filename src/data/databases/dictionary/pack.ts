const algorithm = 'AES-GCM'
const ivBytes = 12

async function keyOf(password: string) {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(password))
  return crypto.subtle.importKey('raw', digest, algorithm, false, ['encrypt', 'decrypt'])
}

const send = async (bytes: ArrayBuffer | Uint8Array<ArrayBuffer>, through: CompressionStream | DecompressionStream) =>
  new Uint8Array(await new Response(new Blob([bytes]).stream().pipeThrough(through)).arrayBuffer())

/**
 * Makes a database small for its way to the phone. Encrypted bytes can't be pressed, so it comes without its own
 * encryption, and is encrypted as a whole.
 */
export async function pack(database: Uint8Array<ArrayBuffer>, password: string): Promise<Uint8Array<ArrayBuffer>> {
  const iv = crypto.getRandomValues(new Uint8Array(ivBytes))
  const pressed = await send(database, new CompressionStream('gzip'))
  const encrypted = await crypto.subtle.encrypt({ name: algorithm, iv }, await keyOf(password), pressed)
  return new Uint8Array(await new Blob([iv, encrypted]).arrayBuffer())
}

export async function unpack(packed: Uint8Array<ArrayBuffer>, password: string): Promise<Uint8Array<ArrayBuffer>> {
  const iv = packed.subarray(0, ivBytes)
  const pressed = await crypto.subtle.decrypt({ name: algorithm, iv }, await keyOf(password), packed.subarray(ivBytes))
  return send(pressed, new DecompressionStream('gzip'))
}
