import { string, union } from 'valibot'
import type { Services } from '#/base/Services'
import { read, record } from '#/base/schema'
import { FileUploads } from '#/data/http/FileUploads'
import { UserProvider } from '#/model/session/UserProvider'

/** The server tells the address of the stored picture in one of two forms. */
const storedSchema = union([string(), record({ url: string() })])

/** The learner's own picture. */
export class ProfilePicture {
  static make = ({ get }: Services) => new ProfilePicture(get(FileUploads), get(UserProvider))

  constructor(
    private readonly uploads: Pick<FileUploads, 'uploadImage'>,
    private readonly user: Pick<UserProvider, 'updateUserAvatar'>,
  ) {}

  /** False when the old one stays. */
  async change(picture: File): Promise<boolean> {
    const answer = await this.uploads.uploadImage(picture, { showError: false })
    const stored = answer.ok ? read(storedSchema, answer.value) : undefined
    if (!stored?.ok) return false
    return this.user.updateUserAvatar(typeof stored.value === 'string' ? stored.value : stored.value.url)
  }
}
