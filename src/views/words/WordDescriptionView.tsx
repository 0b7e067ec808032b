import { useService, useStore } from '#/base/react'
import { toLanguageTag } from '#/base/text/toLanguageTag'
import { DictMode } from '#/model/profile/DictMode'
import { Markdown } from '#/ui/markdown'
import { partOfSpeech } from './Definition'
import styles from './WordDescriptionView.module.css'

/** A whole definition, set as in a printed dictionary. */
export function WordDescriptionView({ text }: { text: string }) {
  const dbLanguage = useStore(useService(DictMode), (mode) => mode.dbLanguage)
  return (
    <div lang={toLanguageTag(dbLanguage)}>
      <Markdown text={text.replace(partOfSpeech, '`$1`')} className={styles.description} />
    </div>
  )
}
