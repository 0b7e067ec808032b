type Ask = (...given: never[]) => Promise<unknown>

/** Has something happen once, while the next answer of a method is on its way: the answer knows nothing of it. */
export function duringNext<Name extends string>(asked: Record<Name, Ask>, name: Name, happen: () => unknown) {
  const ask = asked[name]
  asked[name] = (async (...given) => {
    asked[name] = ask
    const answer = await ask.apply(asked, given)
    await happen()
    return answer
  }) as Ask
}
