import { useState } from 'react'
import { useService } from '#/base/react'
import { WordRepository } from '#/model/words/WordRepository'
import { WordSearch } from '#/model/words/WordSearch'

/** The search of a page, which follows the text of its `WordSearchInput`. */
export function useWordSearch(keyword = ''): WordSearch {
  const repository = useService(WordRepository)
  const [search] = useState(() => {
    const search = new WordSearch(repository)
    void search.search(keyword)
    return search
  })
  return search
}
