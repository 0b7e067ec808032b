import { appendFileSync, closeSync, existsSync, openSync, readSync, renameSync, writeFileSync } from 'node:fs'
import { StringDecoder } from 'node:string_decoder'
import { setImmediate as turn } from 'node:timers/promises'
import { parseJson } from '#/base/json'
import { inTurn } from '#/base/timing/inTurn'

/** Of a file that is read, in bytes. */
const pieceSize = 1024 * 1024

/** What happens to the learners, one thing a line. The file only grows, until an account is deleted. */
export class Journal<Line extends { readonly account?: string }> {
  readonly #inTurn = inTurn()
  /** The accounts whose lines go. */
  readonly #leaving = new Set<string>()

  constructor(private readonly file: string) {
    if (existsSync(file)) appendFileSync(file, '\n') // the machine may have stopped in the middle of a line
  }

  *read(): Generator<Line> {
    for (const { texts } of this.#readPieces())
      for (const text of texts) {
        const line = this.#parse(text)
        if (line) yield line
      }
  }

  add(line: Line) {
    appendFileSync(this.file, `${JSON.stringify(line)}\n`)
  }

  /** All that an account had, and lines of nobody that name it. The file may be long: others are served meanwhile. */
  forget(account: string): Promise<void> {
    this.#leaving.add(account)
    return this.#inTurn(async () => {
      if (this.#leaving.has(account)) await this.#rewrite() // else it went with the one before
    })
  }

  /** After a crash, the file is the old one or the new one. */
  async #rewrite() {
    const accounts = [...this.#leaving]
    const fresh = openSync(`${this.file}.new`, 'w')
    const ownerOf = (text: string, account: string) => this.#parse(text)?.account ?? account // half a line may be this one's
    const isOther = (text: string) =>
      accounts.every((account) => !text.includes(account) || ownerOf(text, account) !== account)
    for (const { texts, isLast } of this.#readPieces()) {
      writeFileSync(fresh, `${texts.filter(isOther).join('\n')}\n`)
      if (!isLast) await turn() // what is added meanwhile is read as well
    }
    closeSync(fresh)
    renameSync(`${this.file}.new`, this.file)
    for (const account of accounts) this.#leaving.delete(account)
  }

  #parse(text: string) {
    return parseJson(text) as Line | undefined
  }

  /** The lines, some at a time: after some months, the file is longer than any text can be. */
  *#readPieces(): Generator<{ readonly texts: readonly string[]; readonly isLast: boolean }> {
    if (!existsSync(this.file)) return
    const file = openSync(this.file, 'r')
    const piece = Buffer.alloc(pieceSize)
    const decoder = new StringDecoder()
    let rest = ''
    for (let length = readSync(file, piece); length > 0; length = readSync(file, piece)) {
      const texts = (rest + decoder.write(piece.subarray(0, length))).split('\n')
      rest = texts.pop() ?? ''
      yield { texts, isLast: false }
    }
    closeSync(file)
    yield { texts: [rest], isLast: true }
  }
}
