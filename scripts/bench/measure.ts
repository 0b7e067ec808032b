/** How long each question takes, in milliseconds. */
export async function measure(questions: readonly string[], ask: (question: string) => Promise<unknown>) {
  const times: number[] = []
  for (const question of questions) {
    const start = performance.now()
    await ask(question)
    times.push(performance.now() - start)
  }
  return times
}

/** The time that this share of the questions stays below. */
export const quantile = (times: readonly number[], share: number) =>
  [...times].sort((a, b) => a - b)[Math.floor(times.length * share)] ?? Number.NaN
