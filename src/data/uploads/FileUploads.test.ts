import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { success } from '#/base/Outcome'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { HttpManager } from '#/data/http/HttpManager'
import { FakeFiles } from '#/platform/Files'
import { FileUploads } from './FileUploads'

test('uploads name their files as the server knows them', async () => {
  const files = new FakeFiles()
  const uploads: [string, string, unknown][] = []
  let last: File | undefined
  const uploadFile: HttpManager['uploadFile'] = async (path, schema, form) => {
    last = form.get('file') as File
    uploads.push([path, last.name, form.get('startBytes')])
    // Parsed with the caller's own schema, so the object has to come out as a bare string, which
    // the check of uploadImage relies on.
    return success(parse(schema, { url: `/uploads/${last.name}` }))
  }
  const fileUploads = new FileUploads(Object.assign(new FakeHttp(() => ({ code: 200 })), { uploadFile }), files)

  await files.write('voice/b.M4A', 'sound')
  await fileUploads.uploadFile('voice/b.M4A')
  expect(await fileUploads.uploadImage(new File(['picture'], 'C.JPG'))).toEqual(success('/uploads/C.JPG'))
  // The new name is the MD5 of "b.M4A", not of the sound, with the extension's capitals kept.
  await fileUploads.uploadRecording('voice/b.M4A')
  expect(uploads).toEqual([
    ['/v1/upload', '/b.M4A', null],
    ['/v1/app/image/upload', 'C.JPG', '0'],
    ['/v1/app/recording/upload', '0ba43136f5fbc8f4d1edafe695bb2de6.M4A', '0'],
  ])
  expect(await last?.text()).toBe('sound')
})
