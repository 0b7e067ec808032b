/** Chooses by chance, and with the same seed always the same. */
export class RandomChoice {
  #state: number

  constructor(seed: number) {
    this.#state = (seed * 7919) % 2_147_483_647
  }

  /** True in so many cases, from 0 to 1. */
  happens(likelihood: number): boolean {
    this.#state = (this.#state * 48_271) % 2_147_483_647
    return this.#state / 2_147_483_647 < likelihood
  }

  upTo(most: number): number {
    this.happens(1)
    return 1 + Math.floor((this.#state / 2_147_483_647) * most)
  }

  oneOf<Item>(list: readonly Item[]): Item {
    return list[this.upTo(list.length) - 1] as Item
  }
}
