/** What a page shows, by whichever way the learner has come to it: an article, for example, alone or in a library. */
function identify(address: string): string {
  const [path, query] = address.split('?')
  const id = new URLSearchParams(query).get('id')
  return id === null ? address : `${path} ${id}`
}

export const isSamePage = (one: string, other: string): boolean => identify(one) === identify(other)
