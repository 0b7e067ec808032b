interface PickOptions {
  /** As in HTML: kinds and endings, with commas between. */
  readonly accept: string
  readonly isMultiple?: boolean
  /** Takes a new photo instead. */
  readonly hasCamera?: boolean
}

/** What the learner chooses from the phone; nothing when they change their mind. */
export function pickFiles({ accept, isMultiple = false, hasCamera = false }: PickOptions): Promise<readonly File[]> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  input.multiple = isMultiple
  input.hidden = true
  if (hasCamera) input.capture = 'environment'
  document.body.append(input) // else the browser may have forgotten it by the time the photo is taken
  return new Promise<readonly File[]>((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    input.click()
  }).finally(() => input.remove())
}
