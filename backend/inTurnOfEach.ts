import { inTurn } from '#/base/timing/inTurn'

/** Does the work of each account one after the other, and lets no account wait for another one's. */
export function inTurnOfEach() {
  const lines = new Map<string, { readonly turns: ReturnType<typeof inTurn>; count: number }>()
  return async <Answer>(account: string, work: () => Promise<Answer>): Promise<Answer> => {
    const line = lines.get(account) ?? { turns: inTurn(), count: 0 }
    lines.set(account, line)
    line.count++
    try {
      return await line.turns(work)
    } finally {
      if (--line.count === 0) lines.delete(account)
    }
  }
}
