import { fromBase64 } from '#/base/encoding'
import { logError } from '#/base/log'
import type { Services } from '#/base/Services'
import { HttpManager } from '#/data/http/HttpManager'
import { saveFile } from '#/platform/saveFile'

/** Pictures by their endings; the phone's gallery shows nothing else. */
const endings = ['png', 'jpeg', 'gif', 'webp', 'avif', 'bmp']

/** Saves pictures of the web on the phone. */
export class PictureSaver {
  static make = ({ get }: Services) => new PictureSaver(get(HttpManager), saveFile)

  constructor(
    private readonly http: Pick<HttpManager, 'open'>,
    private readonly saveFile: (file: Blob, name: string) => void,
  ) {}

  /** A picture written as text: a data address, or its Base64 alone. */
  decode(data: string): Blob | undefined {
    const [, type = 'image/png', text = data.trim()] = /^(?:data:([^;,]*))?[^,]*,(.*)$/s.exec(data) ?? []
    try {
      const bytes = fromBase64(text)
      return bytes.length > 0 ? new Blob([bytes], { type }) : undefined
    } catch (exception) {
      logError(`Decode base64 image failed: ${exception}`)
      return undefined
    }
  }

  /** Only from data and web addresses: nothing else on the phone is a web page's business. */
  async load(address: string): Promise<Blob | undefined> {
    if (/^data:/i.test(address)) return this.decode(address)
    if (!/^https?:/i.test(address) || !URL.canParse(address)) return undefined
    try {
      const answer = await this.http.open(address)
      const picture = answer.ok && answer.value.status === 200 ? await answer.value.blob() : undefined
      return picture?.size ? picture : undefined
    } catch (exception) {
      logError(`Load image bytes failed: ${exception}`)
      return undefined
    }
  }

  /** False when the file is no picture. */
  save(picture: Blob, name: string): boolean {
    const ending = endings.find((ending) => picture.type.startsWith(`image/${ending}`))
    if (!ending) return false
    this.saveFile(picture, `${name.replace(/\.[a-z\d]{1,5}$/i, '')}.${ending.replace('jpeg', 'jpg')}`)
    return true
  }
}
