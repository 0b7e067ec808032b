import { pickFiles } from './pickFiles'

/** What the learner chooses from the phone's pictures, or takes now; nothing when they change their mind. */
export async function pickImage(source: 'gallery' | 'camera'): Promise<File | undefined> {
  const [image] = await pickFiles({ accept: 'image/*', hasCamera: source === 'camera' })
  return image
}
