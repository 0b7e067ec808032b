import { useState } from 'react'
import { useService } from '#/base/react'
import { WordRepository } from '#/model/words/WordRepository'
import { WordSearch } from '#/model/words/WordSearch'

/** The text of a search field, and the search that follows it. */
export function useWordSearch(keyword = '') {
  const repository = useService(WordRepository)
  const [search] = useState(() => {
    const search = new WordSearch(repository)
    void search.search(keyword)
    return search
  })
  const [text, setText] = useState(keyword)
  const changeText = (text: string) => {
    setText(text)
    void search.search(text)
  }
  return { search, text, changeText }
}
