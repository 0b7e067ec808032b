import type { Clock } from '#/base/Clock'
import { formatFileSize } from '#/base/fileSizes'
import { temporary } from '#/platform/cachePaths'
import type { ByteStream, Files } from '#/platform/Files'

const megabyte = 1024 * 1024
/** As much as the browser fills with random bytes in one go. */
const randomBytes = 65_536

interface App {
  readonly files: Pick<Files, 'append' | 'read' | 'remove'>
  readonly clock: Pick<Clock, 'now' | 'ticks'>
  readonly log: (line: string) => void
}

/** Files to be uploaded for a measurement. No two are alike: the storage would know the second one already. */
export class TestFiles {
  constructor(private readonly app: App) {}

  /**
   * Lends a new file for the time of some work. It goes whatever becomes of that.
   *
   * @param removalPrefix has the log tell of its end too.
   */
  async lend<Answer>(
    size: number,
    { prefix, removalPrefix }: { prefix: string; removalPrefix?: string },
    work: (file: File) => Promise<Answer>,
  ): Promise<Answer> {
    const { files, clock, log } = this.app
    const path = `${temporary}/upload_test_${clock.now()}.bin`
    try {
      return await work(await this.#create(path, size, prefix))
    } finally {
      if (removalPrefix) log(`${removalPrefix} 清理测试文件...`)
      await files.remove(path).then(
        () => removalPrefix && log(`${removalPrefix} 文件已删除`),
        (exception) => log(`${removalPrefix ?? prefix} 删除文件失败: ${exception}`),
      )
    }
  }

  /** A worker writes it piece by piece, so that it is never whole in memory. */
  async #create(path: string, size: number, prefix: string): Promise<File> {
    const { files, clock, log } = this.app
    const start = clock.ticks()
    log(`${prefix} 开始创建测试文件: ${formatFileSize(size)}`)
    log(`${prefix} 获取临时目录...`)
    log(`${prefix} 临时目录: ${temporary}`)
    log(`${prefix} 目标文件: ${path}`)
    try {
      log(`${prefix} 生成随机数据缓冲区 (1MB)...`)
      const buffer = randomBuffer(Math.min(size, megabyte))
      log(`${prefix} 缓冲区生成完成`)
      log(`${prefix} 开始写入文件...`)
      const tell = (written: number) =>
        log(`${prefix} 写入进度: ${written / megabyte}MB / ${Math.floor(size / megabyte)}MB`)
      await files.append(path, repeat(buffer, size, tell))
      log(`${prefix} 刷新并关闭文件...`)
      const file = new File([await files.read(path)], path.slice(path.lastIndexOf('/') + 1))
      log(`${prefix} 文件创建完成: ${formatFileSize(size)}, 耗时 ${Math.round(clock.ticks() - start)}ms`)
      return file
    } catch (exception) {
      log(`${prefix} 文件创建失败: ${exception}`)
      if (exception instanceof Error) log(`${prefix} 堆栈: ${exception.stack}`)
      throw exception
    }
  }
}

function randomBuffer(size: number): Uint8Array<ArrayBuffer> {
  const buffer = new Uint8Array(size)
  for (let at = 0; at < size; at += randomBytes) crypto.getRandomValues(buffer.subarray(at, at + randomBytes))
  return buffer
}

/** The same bytes again and again, until there are enough. */
function repeat(buffer: Uint8Array<ArrayBuffer>, size: number, onTenMegabytes: (written: number) => void): ByteStream {
  let written = 0
  return new ReadableStream({
    pull(controller) {
      const piece = buffer.slice(0, size - written)
      written += piece.length
      if (piece.length > 0) controller.enqueue(piece)
      if (written >= size) controller.close()
      if (piece.length > 0 && written % (10 * megabyte) === 0) onTenMegabytes(written)
    },
  })
}
