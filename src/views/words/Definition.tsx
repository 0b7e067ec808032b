import { useMemo } from 'react'
import { useService, useStore } from '#/base/react'
import { toLanguageTag } from '#/base/text/toLanguageTag'
import { AppConfig } from '#/model/config/AppConfig'
import { DictMode } from '#/model/profile/DictMode'
import { ChineseDefinitionPunctuationNormalizer } from '#/model/words/ChineseDefinitionPunctuationNormalizer'
import { getDescriptionPlainText } from '#/model/words/getDescriptionPlainText'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './Definition.module.css'

/** At the start of a line: "n.", "adj. & adv." */
export const partOfSpeech = /^([a-z]+\.(?: *& *[a-z]+\.)*)/gim

/** A short definition in at most two lines, set as in a printed dictionary. */
export function Definition({ text }: { text: string }) {
  const pattern = useService(AppConfig).serverConfig.wordDescriptionFormatPattern
  const dbLanguage = useStore(useService(DictMode), (mode) => mode.dbLanguage)
  const pieces = useMemo(
    () => ChineseDefinitionPunctuationNormalizer.normalize(text).split(partOfSpeech), // every second one is a part of speech
    [text],
  )
  return (
    <bdi className={`${CommonStyle.clamped} ${styles.definition}`} lang={toLanguageTag(dbLanguage)}>
      {pieces.map((piece, index) =>
        index % 2 === 0 ? (
          // A part of speech doesn't stand alone at the end of a line.
          `${index > 0 ? '\u00a0' : ''}${getDescriptionPlainText(piece, pattern)}`
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: a piece is nothing but its text
          <bdi key={index} className={styles.partOfSpeech} lang="en">
            {` ${piece.replaceAll(' ', '')}`}
          </bdi>
        ),
      )}
    </bdi>
  )
}
