import type { Sqlite3Static } from '@evolu/sqlite-wasm'

const chunkBytes = 65_536 // the file system in memory takes less than 128 KB at once

type Call = (method: 'xFileSize' | 'xRead' | 'xWrite' | 'xSync', ...values: unknown[]) => void

/** Database files as they lie in the store, below the layer that encrypts them. */
export class RawFiles {
  // biome-ignore lint/suspicious/noExplicitAny: the package has no types for its lowest layer
  readonly #capi: any
  // biome-ignore lint/suspicious/noExplicitAny: as above
  readonly #wasm: any

  constructor(
    sqlite: Sqlite3Static,
    private readonly fileSystem: string,
  ) {
    this.#capi = sqlite.capi
    this.#wasm = sqlite.wasm
  }

  write(path: string, bytes: Uint8Array) {
    this.#open(path, (call, chunk) => {
      for (let at = 0; at < bytes.length; at += chunkBytes) {
        const part = bytes.subarray(at, at + chunkBytes)
        this.#wasm.heap8u().set(part, chunk)
        call('xWrite', chunk, part.length, BigInt(at))
      }
      call('xSync', this.#capi.SQLITE_SYNC_NORMAL)
    })
  }

  read(path: string, limit = Number.POSITIVE_INFINITY): Uint8Array<ArrayBuffer> {
    return this.#open(path, (call, chunk) => {
      call('xFileSize', chunk)
      const bytes = new Uint8Array(Math.min(limit, Number(this.#wasm.peek64(chunk))))
      for (let at = 0; at < bytes.length; at += chunkBytes) {
        const count = Math.min(chunkBytes, bytes.length - at)
        call('xRead', chunk, count, BigInt(at))
        bytes.set(this.#wasm.heap8u().subarray(chunk, chunk + count), at)
      }
      return bytes
    })
  }

  /**
   * When a browser dies in the middle of a change, SQLite takes the change back at the next start, from the journal beside
   * the file; but not while somebody else is changing the file. The browser's file system says so of every file, at all
   * times, and half a change would stay as damage. In truth, nobody else can have one of the files open.
   *
   * @param path of any file: all share their methods.
   */
  healJournals(path: string) {
    const wasm = this.#wasm
    const isReserved = (_file: number, answer: number) => {
      wasm.poke32(answer, 0)
      return 0
    }
    this.#open(path, (_call, _chunk, methods) => {
      methods.$xCheckReservedLock = wasm.installFunction('i(pp)', isReserved)
    })
  }

  /** With what SQLite may have left beside it. */
  delete(path: string) {
    for (const name of [path, `${path}-journal`])
      this.#named(name, (system, address) => this.#wasm.functionEntry(system.$xDelete)(system.pointer, address, 0))
  }

  // biome-ignore lint/suspicious/noExplicitAny: as above
  #open<Answer>(path: string, work: (call: Call, chunk: number, methods: any) => Answer): Answer {
    const capi = this.#capi
    const wasm = this.#wasm
    const check = (result: number) => {
      if (result) throw new Error(`${path}: ${capi.sqlite3_js_rc_str(result)}`)
    }
    return this.#named(path, (system, name) => {
      const file = wasm.alloc(system.$szOsFile)
      const chunk = wasm.alloc(chunkBytes)
      wasm.heap8u().fill(0, file, file + system.$szOsFile)
      try {
        const flags = capi.SQLITE_OPEN_MAIN_DB | capi.SQLITE_OPEN_READWRITE | capi.SQLITE_OPEN_CREATE
        check(wasm.functionEntry(system.$xOpen)(system.pointer, name, file, flags, chunk))
        const methods = new capi.sqlite3_io_methods(new capi.sqlite3_file(file).$pMethods)
        try {
          const call: Call = (method, ...values) => check(wasm.functionEntry(methods[`$${method}`])(file, ...values))
          return work(call, chunk, methods)
        } finally {
          wasm.functionEntry(methods.$xClose)(file)
        }
      } finally {
        wasm.dealloc(file)
        wasm.dealloc(chunk)
      }
    })
  }

  /** SQLite wants zeros on both sides of a file's name. */
  // biome-ignore lint/suspicious/noExplicitAny: as above
  #named<Answer>(path: string, work: (system: any, name: number) => Answer): Answer {
    const system = new this.#capi.sqlite3_vfs(this.#capi.sqlite3_vfs_find(this.fileSystem))
    const bytes = new TextEncoder().encode(path)
    const start = this.#wasm.alloc(bytes.length + 8)
    const memory = this.#wasm.heap8u()
    memory.fill(0, start, start + bytes.length + 8).set(bytes, start + 4)
    try {
      return work(system, start + 4)
    } finally {
      this.#wasm.dealloc(start)
    }
  }
}
