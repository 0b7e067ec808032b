import { Journal } from './Journal'

/** What comes in about the app, one report a line: what learners found wrong, crashes, events. */
export class Reports extends Journal<object> {
  override add(report: object) {
    super.add({ time: new Date().toISOString(), ...report })
  }
}
