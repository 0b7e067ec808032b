import { appendFileSync, closeSync, existsSync, openSync, readSync, renameSync, writeFileSync } from 'node:fs'
import { StringDecoder } from 'node:string_decoder'
import { parseJson } from '#/base/json'

/** Of a file that is read, in bytes. */
const pieceSize = 1024 * 1024

/** What happens to the learners, one thing a line. The file only grows, until an account is deleted. */
export class Journal<Line extends { readonly account?: string }> {
  constructor(private readonly file: string) {
    if (existsSync(file)) appendFileSync(file, '\n') // the machine may have stopped in the middle of a line
  }

  *read(): Generator<Line> {
    for (const texts of this.#readPieces())
      for (const text of texts) {
        const line = this.#parse(text)
        if (line) yield line
      }
  }

  add(line: Line) {
    appendFileSync(this.file, `${JSON.stringify(line)}\n`)
  }

  /** All that an account had, and lines of nobody that name it. After a crash, the file is the old one or the new one. */
  forget(account: string) {
    const fresh = openSync(`${this.file}.new`, 'w')
    const ownerOf = (text: string) => this.#parse(text)?.account ?? account // half a line may be this one's
    const isOther = (text: string) => !text.includes(account) || ownerOf(text) !== account
    for (const texts of this.#readPieces()) writeFileSync(fresh, `${texts.filter(isOther).join('\n')}\n`)
    closeSync(fresh)
    renameSync(`${this.file}.new`, this.file)
  }

  #parse(text: string) {
    return parseJson(text) as Line | undefined
  }

  /** The lines, some at a time: after some months, the file is longer than any text can be. */
  *#readPieces(): Generator<string[]> {
    if (!existsSync(this.file)) return
    const file = openSync(this.file, 'r')
    const piece = Buffer.alloc(pieceSize)
    const decoder = new StringDecoder()
    let rest = ''
    for (let length = readSync(file, piece); length > 0; length = readSync(file, piece)) {
      const texts = (rest + decoder.write(piece.subarray(0, length))).split('\n')
      rest = texts.pop() ?? ''
      yield texts
    }
    closeSync(file)
    yield [rest]
  }
}
