/*
 * Checks which part of a source is hashed, and which ending and folder its path gets.
 */
import { expect, test } from 'vitest'
import { generateMd5 } from '#/base/digests'
import { generateCacheFilePath } from './cachePaths'

/**
 * Without a MIME type the ending is cut off before hashing, so both spellings share a file; with
 * one, the whole source is hashed.
 */
const [song, whole] = [generateMd5('music/song'), generateMd5('music/song.mp3')]

test.each([
  [generateCacheFilePath('music/song.mp3'), `documents/${song}.mp3`],
  [generateCacheFilePath('music/song'), `documents/${song}.mp3`],
  [generateCacheFilePath('music/song.mp3', { fileMimeType: 'audio/mpeg' }), `documents/${whole}.mpeg`],
  [generateCacheFilePath('music/song.mp3', { fileMimeType: 'voice/ogg' }), `documents/${whole}.aac`],
  [generateCacheFilePath('music/song', { cacheDirectory: 'article/7/' }), `documents/article/7/${song}.mp3`],
])('%s', (path, expected) => {
  expect(path).toBe(expected)
})
