import { expect, test } from 'vitest'
import { bestConfiguration, fastestModeName, gainOf, type Measured, recommendation, validCombinations } from './results'

const took = (timeMs: number): Measured => ({ timeMs, isSuccess: true })
const failed: Measured = { timeMs: 900, isSuccess: false }
const test20 = { fileSize: 20_000_000, chunkSize: 5_000_000 }

test.each([
  ['none', [failed, failed, failed], '无', '所有模式都失败'],
  ['the later of two equal ones', [took(2000), took(1000), took(1000)], '并行分片', '性能提升显著'],
  ['parts at once, by little', [took(1000), took(1000), took(900)], '并行分片', '灵活选择'],
  ['parts at once, where nothing else can be compared', [failed, took(5000), took(1000)], '并行分片', '灵活选择'],
  ['the whole file', [took(900), took(1000), failed], '直接上传', '保持直接上传'],
  ['one part after the other', [took(1100), took(1000), took(1001)], '串行分片', '稳定性更好'],
] as const)('the fastest is %s', (_, [direct, sequential, concurrent], name, advice) => {
  const result = { ...test20, direct, sequential, concurrent }
  expect(fastestModeName(result)).toBe(name)
  expect(recommendation(result)).toContain(advice)
})

test('a gain can be a loss, and is nothing without both', () => {
  expect([gainOf(took(1000), took(700)), gainOf(took(1000), took(1200)), gainOf(failed, took(100))]).toEqual([
    30, -20, 0,
  ])
})

test('the best configuration sends the most in a second; files no larger than a part are left out', () => {
  expect(validCombinations).toHaveLength(14)
  const result = (fileSize: number, concurrent: Measured) => ({
    durationMs: 1,
    compareResult: { fileSize, chunkSize: 1, direct: took(1), sequential: took(1), concurrent },
  })
  const results = [result(1, failed), result(2000, took(20)), result(8000, took(40)), result(200, took(1))]
  expect(bestConfiguration(results)?.fileSize).toBe(8000)
  expect(bestConfiguration([result(1, failed)])).toBeUndefined()
})
