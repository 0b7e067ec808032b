/** What can be chosen: whether something is on, an order, a number. */
export type Value = boolean | string | number

/** What the robot did, and what the screens have acknowledged of it. */
export class Diary {
  readonly #lines: string[] = []
  /** How often each thing was acknowledged, so often it has to be found. */
  readonly sure = new Map<string, number>()
  /** How often it can have happened at most: the screen may have said nothing any more. */
  readonly most = new Map<string, number>()
  /** What has been chosen, or may have been. */
  readonly values = new Map<string, readonly Value[]>()

  constructor(private readonly clock: { now(): number }) {}

  note(text: string) {
    this.#lines.push(`    ${new Date(this.clock.now()).toISOString().slice(11, 23)} ${text}`)
  }

  /** Numbers things of a kind, by which each is found again. */
  next(kind: string): number {
    return 1 + [...this.most.keys()].filter((name) => name.startsWith(kind)).length
  }

  begin(names: readonly string[]) {
    for (const name of names) this.most.set(name, (this.most.get(name) ?? 0) + 1)
  }

  acknowledge(names: readonly string[]) {
    for (const name of names) this.sure.set(name, (this.sure.get(name) ?? 0) + 1)
    if (names.length > 0) this.note(`  ${names.join(', ')}`)
  }

  toString() {
    return this.#lines.join('\n')
  }
}
