import { isJsonObject, parseJson } from '#/base/json'
import { logHandle } from '#/base/log'
import type { Files } from '#/platform/Files'
import { isValidFile } from '#/platform/isValidFile'
import { type Voice, voiceCacheFilePath, voiceCacheFolder } from './Voice'

export interface CachedFile {
  readonly path: string
  /** Made by an older revision of the server's speech: good enough until the new one is there. */
  readonly isStale: boolean
}

/**
 * The files of spoken words and sentences. When the server's speech gets a new revision, the older file still plays while
 * the new one is made.
 */
export class WordVoiceCacheCoordinator {
  /** @param create makes the file of a voice under a path; false when it can't. */
  constructor(
    private readonly files: Pick<Files, 'info' | 'read' | 'write'>,
    private readonly create: (voice: Voice, path: string) => Promise<boolean>,
  ) {}

  /** The best file that is there. */
  async resolve(voice: Voice): Promise<CachedFile | undefined> {
    const current = voiceCacheFilePath(voice)
    if (await isValidFile(this.files, current)) return { path: current, isStale: false }
    // The same text may have been spoken in a chat.
    for (const path of [await this.#active(voice), voiceCacheFilePath({ ...voice, routePolicy: 'stream' })])
      if (path && (await isValidFile(this.files, path))) return { path, isStale: true }
    return undefined
  }

  /** Makes the file of the present revision; false when it can't be had. */
  async revalidate(voice: Voice): Promise<boolean> {
    const path = voiceCacheFilePath(voice)
    if (!(await this.create(voice, path))) return false
    const pointer = { revision: voice.ttsVersion, path: path.slice(voiceCacheFolder(voice).length + 1) }
    await this.files
      .write(activePointerPath(voice), JSON.stringify(pointer))
      .catch((exception) => logHandle(exception, 'WordVoiceCacheCoordinator pointer publish failed'))
    return true
  }

  /** The file that was made last, of whatever revision. */
  async #active(voice: Voice): Promise<string | undefined> {
    const text = await this.files.read(activePointerPath(voice)).then(
      (file) => file.text(),
      () => 'null', // there is none yet
    )
    const pointer = parseJson(text)
    return isJsonObject(pointer) && typeof pointer.path === 'string'
      ? `${voiceCacheFolder(voice)}/${pointer.path}`
      : undefined
  }
}

const activePointerPath = (voice: Voice) => `${voiceCacheFolder(voice)}/active.json`
