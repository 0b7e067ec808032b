/*
 * Checks how raw dictionary lines become Chinese words grouped by part of speech, without field
 * marks, cross-references and old spellings.
 */
import { expect, test } from 'vitest'
import { readTranslations } from './readTranslations'

/**
 * The name isn't all capitals, so lines with a field mark still count when the others give
 * nothing.
 */
const read = (...chinese: string[]) =>
  readTranslations({ name: 'word', chinese })
    .map(({ partOfSpeech, words }) => `${partOfSpeech}: ${words.join('；')}`)
    .join(' / ')

test.each([
  [['n. 充电器, 战马', '[化] 充电器; 装料机'], 'n: 充电器；战马'], // no field where there is a usual sense
  [['[医] 偏瘫; 半身不遂'], ': 偏瘫；半身不遂'],
  [['vt. 使跑, 把...关上', 'n. &v. 发出巨响'], 'v: 使跑；把……关上 / n: 发出巨响 / v: 发出巨响'],
  [['n. <日>幕府时代的将军(1192,旧称)'], 'n: 幕府时代的将军（1192，旧称）'],
  [['v. 使沾上泥( muddy的过去式和过去分词 )'], 'v: 使沾上泥'],
  [['run的过去式和过去分词', 'adv. holistic（整体的, 全盘的）的副词形式', 'n. =goober'], ''],
  [['n. (Lendl)人名；(德、匈、捷)伦德尔'], 'n: 伦德尔（人名）'],
  [['n. 帐单, 象冰一样的, 钓鱼桿'], 'n: 账单；像冰一样的；钓鱼杆'],
  [['n. n指关节骨, "纸黄金", n型半导体'], 'n: 指关节骨；“纸黄金”；n型半导体'],
])('%j gives %s', (lines, expected) => expect(read(...lines)).toBe(expected))
