// Stands in the built app around every `import()`. A browser that once failed to import a script never asks for it again
// until the app is reloaded, and a tunnel at the first start would cost the learner every page. So a script is fetched
// first, as often as it takes, and imported when the browser's cache holds it.
const files = new Map(
  [...document.querySelectorAll('script[src], link[rel="stylesheet"]')].map(({ src, href }) => [src ?? href, true]),
)

/** Once only, unless it fails. */
function bring(address) {
  if (!files.has(address)) {
    const file = (address.endsWith('.css') ? addSheet : keep)(address)
    files.set(address, file)
    file.catch(() => files.delete(address))
  }
  return files.get(address)
}

async function keep(address) {
  try {
    const answer = await fetch(address)
    await answer.blob()
    if (!answer.ok) throw new Error(`The server answers ${answer.status}`)
  } catch (cause) {
    throw new Error(`${address} got lost on its way`, { cause })
  }
}

const addSheet = (address) =>
  new Promise((done, fail) => {
    const sheet = document.createElement('link')
    sheet.rel = 'stylesheet'
    sheet.href = address
    sheet.onload = done
    sheet.onerror = () => {
      sheet.remove()
      fail(new Error(`${address} got lost on its way`))
    }
    document.head.append(sheet)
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
