import { appendFileSync, existsSync, readFileSync } from 'node:fs'
import { parseJson } from '#/base/json'
import { replaceFile } from './replaceFile'

/** What happens to the learners, one thing a line. The file only grows, until an account is deleted. */
export class Journal<Line extends { readonly account: string }> {
  constructor(private readonly file: string) {
    if (existsSync(file)) appendFileSync(file, '\n') // the machine may have stopped in the middle of a line
  }

  read(): Line[] {
    const lines = existsSync(this.file) ? readFileSync(this.file, 'utf8').split('\n') : []
    return lines.map((text) => parseJson(text) as Line | undefined).filter((line) => line !== undefined)
  }

  add(line: Line) {
    appendFileSync(this.file, `${JSON.stringify(line)}\n`)
  }

  /** All that an account had. */
  forget(account: string) {
    const kept = this.read().filter((line) => line.account !== account)
    replaceFile(this.file, kept.map((line) => `${JSON.stringify(line)}\n`).join(''))
  }
}
