/*
 * Holds the browser's private files and those in memory to the same rules. BrowserFiles runs
 * twice, the second time without `createWritable`, so that `write` goes through the worker and an
 * unfinished file. Each test works below the folder `test`, which is emptied first because private
 * files outlast a test. The last test is for BrowserFiles alone, since FakeFiles has no worker
 * that could keep a file open.
 */
import { zipSync } from 'fflate'
import { beforeEach, describe, expect, onTestFinished, test } from 'vitest'
import { BrowserFiles, type ByteStream, FakeFiles, type Files } from './Files'

const bytes = (text: string) => new TextEncoder().encode(text)
/**
 * Names go in as they are, so a test can also pack hidden files or a path such as `../b.db`.
 */
const zip = (files: Record<string, string>) =>
  new Blob([zipSync(Object.fromEntries(Object.entries(files).map(([name, text]) => [name, bytes(text)])))])

/** Gives its pieces and then breaks off, as a lost connection does. */
function brokenStream(...pieces: string[]): ByteStream {
  return new ReadableStream({
    // Hands out one piece per pull and fails at the pull after the last. An error drops what still
    // waits in the stream's queue.
    async pull(controller) {
      const piece = pieces.shift()
      if (piece === undefined) controller.error(new Error('connection lost'))
      else controller.enqueue(bytes(piece))
    },
  })
}

/**
 * It doesn't matter that the files are made already, since `write` looks for the method at every
 * call. The prototype belongs to the whole page, so the method is put back when the test ends,
 * passed or failed.
 */
function withoutWriting<Value>(value: Value) {
  const { createWritable } = FileSystemFileHandle.prototype
  Reflect.deleteProperty(FileSystemFileHandle.prototype, 'createWritable')
  onTestFinished(() => void Object.assign(FileSystemFileHandle.prototype, { createWritable }))
  return value
}

// The stand-in has to behave as the browser does, or the tests that rely on it prove nothing.
describe.each([
  ['in the browser', () => new BrowserFiles()],
  ['in a browser whose pages write no files', () => withoutWriting(new BrowserFiles())],
  ['in memory', () => new FakeFiles()],
])('files %s', (_, make) => {
  let files: Files
  const text = async (path: string) => (await files.read(path)).text()

  beforeEach(async () => {
    // Made in the hook and not while the tests are collected, because `onTestFinished` needs a
    // running test.
    files = make()
    await files.remove('test')
  })

  test('works out a digest, unless it is called off', async () => {
    const file = new File(['abc'], 'film.mp4')
    // Checks both ends and the length: 8 + 48 + 8 = 64 digits.
    expect(await files.sha256(file)).toMatch(/^ba7816bf[0-9a-f]{48}f20015ad$/)
    await expect(files.sha256(file, AbortSignal.abort())).rejects.toThrow()
  })

  test('writes, lists, moves and removes', async () => {
    await files.write('test/a.txt', 'first')
    await files.write('test/deep/er/b.txt', new Blob(['second']))
    // The target exists with 6 bytes. The 5 that are listed afterwards show that it was replaced,
    // and the single entry that the source is gone.
    await files.move('test/a.txt', 'test/deep/er/b.txt')
    expect(await text('test/deep/er/b.txt')).toBe('first')
    expect(await files.list('test')).toEqual([{ path: 'test/deep/er/b.txt', size: 5 }])
    expect(await files.info('test/deep/er/b.txt')).toMatchObject({ size: 5 })

    await files.remove('test/deep')
    expect(await files.info('test/deep/er/b.txt')).toBeUndefined()
    await expect(files.read('test/deep/er/b.txt')).rejects.toMatchObject({ name: 'FileError', code: 'missing' })
    // Both folders went with the removal, so writing has to make them again.
    await files.write('test/deep/er/b.txt', 'third')
    expect(await text('test/deep/er/b.txt')).toBe('third')
  })

  test('a broken stream leaves the old file when writing, and what arrived when appending', async () => {
    await files.write('test/written', 'old')
    // The piece that did arrive must not show: without `createWritable` it lands in an unfinished
    // file that is removed, and in memory nothing is put before the stream has ended.
    await expect(files.write('test/written', brokenStream('new'))).rejects.toThrow('connection lost')
    expect(await text('test/written')).toBe('old')
    await expect(files.write('test/new', brokenStream('new'))).rejects.toThrow('connection lost')
    expect(await files.info('test/new')).toBeUndefined()

    await expect(files.append('test/download', brokenStream('one ', 'two '))).rejects.toThrow('connection lost')
    // Goes on at the end of what the broken stream left, so the text holds `one ` and `three` in
    // any case.
    await files.append('test/download', new Blob(['three']).stream())
    expect(await text('test/download')).toMatch(/^one (two )?three$/) // the last piece may be lost on its way
  })

  test('unpacks the files of an archive, without what a system hides there', async () => {
    await files.write(
      'test/a.zip',
      zip({ 'a.db': 'data', '__MACOSX/a.db': 'no', 'sub/.hidden': 'no', 'sub/b': 'more' }),
    )
    expect(await files.unzip('test/a.zip', 'test/out')).toEqual(['test/out/a.db', 'test/out/sub/b'])
    expect(await text('test/out/a.db')).toBe('data')
    expect(await text('test/out/sub/b')).toBe('more')
  })

  // Cutting 30 bytes takes away the 22-byte record that closes a zip, and with it the way to its
  // directory. In the last archive a good `a.db` comes before the bad path, so unpacking it first
  // must not replace the file in use.
  test.each([
    ['no archive', new Blob(['<html>'])],
    ['cut short', zip({ 'a.db': 'new data' }).slice(0, -30)],
    ['without files', zip({ '.hidden': 'x' })],
    ['a file that would land outside', zip({ 'a.db': 'new data', '../b.db': 'x' })],
  ])('leaves the file in use when the archive is unusable: %s', async (_, archive) => {
    await files.write('test/out/a.db', 'in use')
    await files.write('test/a.zip', archive)
    await expect(files.unzip('test/a.zip', 'test/out')).rejects.toMatchObject({ name: 'FileError', code: 'damaged' })
    expect(await text('test/out/a.db')).toBe('in use')
    // Nothing unfinished may stay behind either. Sorted, because the order of a listing isn't
    // promised.
    expect((await files.list('test')).map(({ path }) => path).sort()).toEqual(['test/a.zip', 'test/out/a.db'])
  })
})

test('a page that the browser keeps for the way back leaves its files to the next one', async () => {
  const files = new BrowserFiles()
  await files.remove('test')
  const { readable, writable } = new TransformStream<Uint8Array<ArrayBuffer>>()
  const network = writable.getWriter()
  // Not awaited, since the stream stays open and the worker keeps the file until the page is put
  // aside.
  const left = files.append('test/film', readable)
  void network.write(bytes('begun'))
  // The 5 bytes of `begun` have to be in the file before the page is left, or there would be
  // nothing to go on from.
  await expect.poll(() => files.info('test/film')).toMatchObject({ size: 5 })
  window.dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }))

  // The same object plays the next page. It gets to write only if the first worker has let go of
  // the file.
  await files.append('test/film', new Blob([', done']).stream())
  expect(await (await files.read('test/film')).text()).toBe('begun, done')
  // The append that read this stream has been ended, so the write may fail; the catch keeps that
  // from counting as an unhandled error.
  network.write(bytes('late')).catch(() => {})
  await expect(left).rejects.toThrow('the page was left')
})
