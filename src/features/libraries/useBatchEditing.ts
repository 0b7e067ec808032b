import { useEffect, useRef, useState } from 'react'
import { useIsMounted, useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { ArticleList, ArticleSortType } from '#/model/libraries/ArticleList'
import { Toasts } from '#/ui/toast'
import { useArticleSelection } from './useArticleSelection'

export type BatchEditing = ReturnType<typeof useBatchEditing>

/** The learner marks articles of a list, and puts them in order. The order goes to the server at the end. */
export function useBatchEditing(list: ArticleList, saveOrder: (ids: readonly string[]) => Promise<boolean>) {
  const sprintf = useSprintf()
  const { showToast } = useService(Toasts)
  const [isEditing, setEditing] = useState(false)
  const selection = useArticleSelection()
  const isMoved = useRef(false)
  const isMounted = useIsMounted()
  const isEmpty = useStore(list, ({ ids, status, filter }) => status === 'ready' && ids.length === 0 && !filter.keyword)
  const isPartial = useStore(list, ({ isHaveNext }) => isHaveNext)

  // biome-ignore lint/correctness/useExhaustiveDependencies: `leave` only sets state
  useEffect(() => void (isEmpty && leave()), [isEmpty])
  // Another search or order begins with its first page.
  useEffect(() => void (isEditing && isPartial && list.loadAll()), [list, isEditing, isPartial])

  const leave = () => {
    setEditing(false)
    selection.select([])
  }
  const saveMoves = async () => {
    if (!isMoved.current) return
    isMoved.current = false
    const isSaved = await saveOrder(list.state.ids)
    if (!isSaved) await list.refresh()
    else if (list.state.filter.sortType !== 'recommended') await list.setSortType('recommended')
  }
  return {
    ...selection,
    isEditing,

    async enter() {
      // An order, and "all", are those of the whole list.
      const isWhole = await list.loadAll()
      if (!isMounted.current) return
      if (isWhole) setEditing(true)
      else showToast(sprintf('Loading error'))
    },

    async finish() {
      leave()
      await saveMoves()
    },

    /** Shows only what matches. The list comes anew for it, so what was moved is saved first. */
    async search(keyword: string) {
      if (keyword !== list.state.filter.keyword) await saveMoves()
      await list.setFilter({ keyword })
    },

    async sort(sortType: ArticleSortType) {
      await saveMoves()
      await list.setSortType(sortType)
    },

    move(from: number, to: number) {
      isMoved.current = true
      list.move(from, to)
    },
  }
}
