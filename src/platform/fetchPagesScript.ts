declare global {
  interface Window {
    /** Where the code of all pages but the first lies. Only a build has it in one file. */
    readonly pagesScript?: string
  }
}

/** Has the browser keep that script. Lost on its way to an `import`, it would stay lost until the app is reloaded. */
export async function fetchPagesScript() {
  if (!window.pagesScript) return
  const answer = await fetch(window.pagesScript)
  await answer.blob()
  if (!answer.ok) throw new Error(`The server answers ${answer.status} for the pages' script`)
}
