import { sqlite } from './sqlite.ts'

/** The engine's own file system in memory. The layer that encrypts lies above it. */
export const fileSystem = 'unix-none'
const chunkBytes = 65_536

// biome-ignore lint/suspicious/noExplicitAny: the package has no types for its lowest layer
const { capi, wasm } = sqlite as any

type Call = (method: 'xFileSize' | 'xRead' | 'xWrite', ...values: unknown[]) => void

const check = (result: number) => {
  if (result) throw new Error(`The file in memory can't be used: ${capi.sqlite3_js_rc_str(result)}`)
}

/** The layer, and the name as SQLite wants it: with zeros on both sides. */
function withName<T>(path: string, work: (layer: typeof capi, name: number) => T): T {
  const layer = new capi.sqlite3_vfs(capi.sqlite3_vfs_find(fileSystem))
  const bytes = new TextEncoder().encode(path)
  const start = wasm.alloc(bytes.length + 8)
  const memory = wasm.heap8u()
  memory.fill(0, start, start + bytes.length + 8).set(bytes, start + 4)
  try {
    return work(layer, start + 4)
  } finally {
    wasm.dealloc(start)
  }
}

/** Opens a file below the cipher, where its bytes are as they lie on a disk. */
const withRawFile = <T>(path: string, work: (call: Call, chunk: number) => T) =>
  withName(path, (layer, name) => {
    const file = wasm.alloc(layer.$szOsFile)
    const chunk = wasm.alloc(chunkBytes)
    wasm.heap8u().fill(0, file, file + layer.$szOsFile)
    const flags = capi.SQLITE_OPEN_MAIN_DB | capi.SQLITE_OPEN_READWRITE | capi.SQLITE_OPEN_CREATE
    try {
      check(wasm.functionEntry(layer.$xOpen)(layer.pointer, name, file, flags, chunk))
      const methods = new capi.sqlite3_io_methods(new capi.sqlite3_file(file).$pMethods)
      const call: Call = (method, ...values) => check(wasm.functionEntry(methods[`$${method}`])(file, ...values))
      try {
        return work(call, chunk)
      } finally {
        wasm.functionEntry(methods.$xClose)(file)
      }
    } finally {
      wasm.dealloc(file)
      wasm.dealloc(chunk)
    }
  })

export const deleteRawFile = (path: string) =>
  withName(path, (layer, name) => check(wasm.functionEntry(layer.$xDelete)(layer.pointer, name, 0)))

export const readRawFile = (path: string) =>
  withRawFile(path, (call, chunk) => {
    call('xFileSize', chunk)
    const bytes = new Uint8Array(Number(wasm.peek64(chunk)))
    for (let at = 0; at < bytes.length; at += chunkBytes) {
      const count = Math.min(chunkBytes, bytes.length - at)
      call('xRead', chunk, count, BigInt(at))
      bytes.set(wasm.heap8u().subarray(chunk, chunk + count), at)
    }
    return bytes
  })

export const writeRawFile = (path: string, bytes: Uint8Array) =>
  withRawFile(path, (call, chunk) => {
    for (let at = 0; at < bytes.length; at += chunkBytes) {
      const part = bytes.subarray(at, at + chunkBytes)
      wasm.heap8u().set(part, chunk)
      call('xWrite', chunk, part.length, BigInt(at))
    }
  })
