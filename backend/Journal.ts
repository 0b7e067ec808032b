import { appendFileSync, closeSync, existsSync, openSync, readSync, renameSync, writeFileSync } from 'node:fs'
import { StringDecoder } from 'node:string_decoder'
import { setImmediate as turn } from 'node:timers/promises'

/** Of a file that is read, in bytes. */
const pieceSize = 1024 * 1024

/** What happens, one thing a line. The file only grows, until an account is deleted. */
export class Journal {
  constructor(private readonly file: string) {
    if (existsSync(file)) appendFileSync(file, '\n') // the machine may have stopped in the middle of a line
  }

  add(line: object) {
    appendFileSync(this.file, `${JSON.stringify(line)}\n`)
  }

  /**
   * Deletes all lines that name one of these accounts. The file may be long: others are served meanwhile. After a crash it is the
   * old one or the new one.
   */
  async forget(accounts: readonly string[]) {
    if (!existsSync(this.file)) return
    const fresh = openSync(`${this.file}.new`, 'w')
    for (const { texts, isLast } of this.#readPieces()) {
      const others = texts.filter((text) => !accounts.some((account) => text.includes(account)))
      writeFileSync(fresh, `${others.join('\n')}\n`)
      if (!isLast) await turn() // what is added meanwhile is read as well
    }
    closeSync(fresh)
    renameSync(`${this.file}.new`, this.file)
  }

  /** The lines, some at a time: after some months, the file is longer than any text can be. */
  *#readPieces(): Generator<{ readonly texts: readonly string[]; readonly isLast: boolean }> {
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
