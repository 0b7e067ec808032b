import { type ComponentProps, useState } from 'react'
import type { WordSearch } from '#/model/words/WordSearch'
import { SearchInput } from '#/views/search/SearchInput'

export interface WordSearchInputProps extends Omit<ComponentProps<typeof SearchInput>, 'value' | 'onChange'> {
  search: WordSearch
}

/** The field of a search. It keeps the text itself, so that a letter is drawn without the page around it. */
export function WordSearchInput({ search, ...field }: WordSearchInputProps) {
  const [text, setText] = useState(search.state.keyword)
  const change = (text: string) => {
    setText(text)
    void search.search(text)
  }
  return <SearchInput value={text} onChange={change} {...field} />
}
