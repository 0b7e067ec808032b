/**
 * Does one piece of work after the other, whatever became of the one before. Work that only waits for an answer any more lets
 * the next one go with `letGo`.
 */
export function inTurn() {
  let last: Promise<unknown> = Promise.resolve()
  return <Answer>(work: (letGo: () => void) => Promise<Answer>): Promise<Answer> => {
    let letGo = () => {}
    const isLetGo = new Promise<void>((resolve) => {
      letGo = resolve
    })
    const answer = last.then(() => work(letGo))
    last = Promise.race([isLetGo, answer.catch(() => {})])
    return answer
  }
}
