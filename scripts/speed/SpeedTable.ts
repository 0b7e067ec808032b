/*
 * Collects the measurements that `Stopwatch` attached to a test as JSON annotations, groups them
 * by name in the order of their first appearance, and prints one row for each name.
 */
import type { Reporter, TestCase, TestResult } from '@playwright/test/reporter'
import type { Measurement } from './Stopwatch'

/**
 * 4.26 becomes 4.3, and 42.6 becomes 43.
 */
const round = (value: number) => Number(value.toFixed(value < 10 ? 1 : 0))

function summary(rounds: readonly Measurement[]) {
  const [first] = rounds
  const values = rounds.map(({ value }) => value).sort((a, b) => a - b)
  // Of an even number of rounds, the upper middle one counts: 10, 20, 30, 40 give 30.
  const [median = 0, worst = 0] = [values[Math.floor(values.length / 2)], values.at(-1)]
  const { name, goal = Number.POSITIVE_INFINITY } = first ?? {}
  // With a goal of 50, a median of 40 and a worst of 70 give "mostly".
  const reached = worst <= goal ? 'yes' : median <= goal ? 'mostly' : 'no'
  return { what: name, median: round(median), worst: round(worst), ...(first?.goal && { goal, reached }) }
}

/** Prints what was measured: the median and the worst of all rounds beside what is wanted. */
export default class SpeedTable implements Reporter {
  onTestEnd({ title }: TestCase, { annotations, error }: TestResult) {
    console.log(`\n${title}`)
    if (error) console.log(error.stack ?? error.message)
    const measured = annotations
      .filter(({ type }) => type === 'measured')
      .map(({ description = '' }): Measurement => JSON.parse(description))
    const names = [...new Set(measured.map(({ name }) => name))]
    if (names.length > 0) console.table(names.map((name) => summary(measured.filter((one) => one.name === name))))
  }

  onStdOut(text: string | Buffer) {
    process.stdout.write(text)
  }

  printsToStdio = () => true
}
