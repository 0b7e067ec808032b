import { inTurn } from '#/base/timing/inTurn'

/**
 * Tokens and sessions, encrypted with a key that no script can read out. It protects copied preferences and logs, not a
 * stolen browser profile: the key lies there too.
 */
export abstract class Secrets {
  abstract getItem(key: string): Promise<string | null>
  abstract setItem(key: string, value: string): Promise<void>
  abstract removeItem(key: string): Promise<void>
  abstract clear(): Promise<void>
  /** Does the work while no other tab does any such work, in the order in which it was asked for. */
  abstract exclusively<Answer>(work: () => Promise<Answer>): Promise<Answer>
}

const storeName = 'secrets'
const keyName = 'key'

export class BrowserSecrets extends Secrets {
  #database: Promise<IDBDatabase> | undefined

  constructor() {
    super()
    // The browser checks a page before its first lock, and another tab would overtake it in that moment.
    this.exclusively(async () => {}).catch(() => {})
  }

  async getItem(name: string) {
    const sealed = await this.#request<{ iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer } | undefined>(
      'readonly',
      (store) => store.get(`value:${name}`),
    )
    if (!sealed) return null
    try {
      const key = await this.#getKey()
      return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, key, sealed.data))
    } catch {
      return null // sealed with a key that is gone: as good as signed out
    }
  }

  async setItem(name: string, value: string) {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const key = await this.#getKey()
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(value))
    await this.#request('readwrite', (store) => store.put({ iv, data }, `value:${name}`))
  }

  async removeItem(name: string) {
    await this.#request('readwrite', (store) => store.delete(`value:${name}`))
  }

  async clear() {
    await this.#request('readwrite', (store) => store.clear())
  }

  async exclusively<Answer>(work: () => Promise<Answer>) {
    return navigator.locks.request(storeName, work)
  }

  /** Asked for each time, since another tab may have deleted everything: what an old key seals, nobody can read. */
  async #getKey(): Promise<CryptoKey> {
    const readKey = () => this.#request<CryptoKey | undefined>('readonly', (store) => store.get(keyName))
    const saved = await readKey()
    if (saved) return saved
    const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
    try {
      await this.#request('readwrite', (store) => store.add(key, keyName))
      return key
    } catch (error) {
      const other = await readKey() // somebody was faster
      if (other) return other
      throw error
    }
  }

  async #request<Answer>(mode: IDBTransactionMode, ask: (store: IDBObjectStore) => IDBRequest): Promise<Answer> {
    this.#database ??= new Promise((resolve, reject) => {
      const opening = indexedDB.open('secrets', 1)
      opening.onupgradeneeded = () => opening.result.createObjectStore(storeName)
      opening.onsuccess = () => {
        const database = opening.result
        const forget = () => {
          this.#database = undefined // the next call opens it again
        }
        // Another tab deletes everything and must not wait for this one.
        database.onversionchange = () => {
          database.close()
          forget()
        }
        database.onclose = forget // iPhones may close it while the app is in the background
        resolve(database)
      }
      opening.onerror = () => {
        this.#database = undefined // the next call tries again
        reject(opening.error)
      }
    })
    const database = await this.#database
    return new Promise((resolve, reject) => {
      const transaction = database.transaction(storeName, mode)
      const request = ask(transaction.objectStore(storeName))
      transaction.oncomplete = () => resolve(request.result as Answer)
      transaction.onabort = () => reject(transaction.error)
      transaction.onerror = () => reject(transaction.error)
    })
  }
}

export class FakeSecrets extends Secrets {
  readonly values = new Map<string, string>()
  readonly exclusively = inTurn()

  async getItem(key: string) {
    return this.values.get(key) ?? null
  }

  async setItem(key: string, value: string) {
    this.values.set(key, value)
  }

  async removeItem(key: string) {
    this.values.delete(key)
  }

  async clear() {
    this.values.clear()
  }
}
