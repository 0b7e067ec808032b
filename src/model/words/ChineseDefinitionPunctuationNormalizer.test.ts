import { expect, test } from 'vitest'
import { ChineseDefinitionPunctuationNormalizer } from './ChineseDefinitionPunctuationNormalizer'

test.each([
  ['苹果,香蕉', '苹果，香蕉'],
  ['apple, banana', 'apple, banana'],
  ['价格1,000元', '价格1,000元'],
  ['1,中', '1，中'],
  ['hello: 你好', 'hello： 你好'],
  ['中文 ,English', '中文 ，English'],
  ['你好! 好; a;b?', '你好！ 好； a;b?'],
  ['中,,中', '中，，中'],
  ['a:\u3000中', 'a:\u3000中'],
  ['见 https://a.test/?q=a,中文。好,坏', '见 https://a.test/?q=a,中文。好，坏'],
  ['写信给a@b.test,谢谢', '写信给a@b.test，谢谢'],
  ['', ''],
])('%j is written %j', (text, normal) => {
  expect(ChineseDefinitionPunctuationNormalizer.normalize(text)).toBe(normal)
})
