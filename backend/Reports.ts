import { appendFileSync } from 'node:fs'

/** What comes in about the app, one report a line: what learners found wrong, crashes, events. */
export class Reports {
  constructor(private readonly file: string) {}

  add(report: object) {
    appendFileSync(this.file, `${JSON.stringify({ time: new Date().toISOString(), ...report })}\n`)
  }
}
