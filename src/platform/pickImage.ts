/** What the learner chooses from the phone's pictures, or takes now; nothing when they change their mind. */
export function pickImage(source: 'gallery' | 'camera'): Promise<File | undefined> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = 'image/*'
  input.hidden = true
  if (source === 'camera') input.capture = 'environment'
  document.body.append(input) // else the browser may have forgotten it by the time the photo is taken
  return new Promise<File | undefined>((resolve) => {
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    input.click()
  }).finally(() => input.remove())
}
