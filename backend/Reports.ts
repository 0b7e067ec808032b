import { appendFileSync } from 'node:fs'

/** What learners found wrong, one report a line, for whoever mends it. */
export class Reports {
  constructor(private readonly file: string) {}

  add(report: object) {
    appendFileSync(this.file, `${JSON.stringify({ time: new Date().toISOString(), ...report })}\n`)
  }
}
