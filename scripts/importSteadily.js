// Stands in the built app around every `import()`. A browser that once failed to import a script never asks for it again
// until the app is reloaded, and a tunnel at the first start would cost the learner every page. So a script is fetched
// first, as often as it takes, and imported when the browser's cache holds it.
const files = new Map(
  [...document.querySelectorAll('script[src], link[rel="stylesheet"]')].map(({ src, href }) => [src ?? href, true]),
)

/** So long may nothing come of any file before those on their way are given up, and the next tap asks again. */
const silenceMs = 20_000
const renewals = new Set()

/** Where the sheets stand. A page's own hold against those of the parts it is made of, whichever arrive first. */
const places = new Map()

function placeOf(address) {
  if (!places.has(address)) {
    places.set(address, document.createComment(''))
    document.head.append(places.get(address))
  }
  return places.get(address)
}

/** Once only, unless it fails. */
function bring(address) {
  if (!files.has(address)) {
    const place = address.endsWith('.css') && placeOf(address)
    const file = keep(address).then(() => place && addSheet(address, place))
    files.set(address, file)
    file.catch(() => files.delete(address))
  }
  return files.get(address)
}

/** Leaves the file in the browser's cache. */
async function keep(address) {
  const end = new AbortController()
  let silence
  const renew = () => {
    clearTimeout(silence)
    silence = setTimeout(() => end.abort(), silenceMs)
  }
  renewals.add(renew)
  try {
    renew()
    const answer = await fetch(address, { signal: end.signal })
    if (!answer.ok) throw new Error(`The server answers ${answer.status}`)
    const pieces = answer.body.getReader()
    while (!(await pieces.read()).done) for (const renewEach of renewals) renewEach()
  } catch (cause) {
    throw new Error(`${address} got lost on its way`, { cause })
  } finally {
    renewals.delete(renew)
    clearTimeout(silence)
  }
}

const addSheet = (address, place) =>
  new Promise((done, fail) => {
    const sheet = document.createElement('link')
    sheet.rel = 'stylesheet'
    sheet.href = address
    sheet.onload = done
    sheet.onerror = () => {
      sheet.remove()
      fail(new Error(`${address} got lost on its way`))
    }
    place.before(sheet)
  })

/** `others` are the sheets of the script and the scripts that it imports, if there are any. */
export async function __vitePreload(load, others = []) {
  const own = /import\(\s*["'`](.+?)["'`]/.exec(String(load))?.[1]
  const addresses = [
    ...others.map((file) => new URL(`/${file}`, location.href)),
    ...(own ? [new URL(own, import.meta.url)] : []),
  ]
  await Promise.all(addresses.map(({ href }) => bring(href)))
  return load()
}
