/*
 * Lets the learner pick a group for an article and stores the article there. The picker is built
 * from the state of the category provider, which is loaded first if it isn't ready. Making a new
 * group leads back to the picker, so the article goes nowhere until a group is picked.
 */
import { useIsMounted, useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { Article } from '#/model/articles/Article'
import type { ArticleCategory } from '#/model/articles/ArticleCategory'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { LineIcon, signs } from '#/ui/icon'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { ArticleIcon } from '#/views/articles/articleIcons'
import { useCategoryActions } from '#/views/libraries/useCategoryActions'

/** Has the learner choose the group that an article goes into, and puts it there. */
export function useGroupChoice() {
  const sprintf = useSprintf()
  const sheets = useService(Sheets)
  const categories = useService(ArticleCategoryProvider)
  const { showToast } = useService(Toasts)
  const { create } = useCategoryActions()
  const isMounted = useIsMounted()

  // Without a category the article is added with no group id, which is what "All Articles" and an
  // empty list of groups lead to. The toast then names no group.
  const add = async ({ id }: Article, category?: ArticleCategory) => {
    if (!(await categories.addToArticleList(id, category?.id))) return // the learner has been told why
    showToast(category ? sprintf('Added to %s', category.name) : sprintf('Added to group'))
  }
  return async function choose(article: Article): Promise<void> {
    if (categories.state.status !== 'ready') await categories.refreshData()
    // Read after the refresh, since the state from before it may lack the groups.
    const groups = categories.state.categories
    if (groups.length === 0) return add(article)
    const choice = await sheets.showOptionsPicker<ArticleCategory | 'all' | 'new'>({
      title: sprintf('Add To Group'),
      options: [
        { value: 'all', title: sprintf('All Articles'), icon: <ArticleIcon name="list" /> },
        ...groups.map((group) => ({ value: group, title: group.name, icon: <ArticleIcon name="play" /> })),
        { value: 'new', title: sprintf('New Group'), icon: <LineIcon path={signs.plus} size={20} /> },
      ],
    })
    // `create` gives undefined when no group came of it, and then nothing more is asked. The
    // function calls itself by name, which reads the list anew. Closing the picker matches neither
    // branch and adds nothing.
    if (choice === 'new') {
      // The new group is in the list then.
      if ((await create()) !== undefined && isMounted.current) await choose(article)
    } else if (choice) await add(article, choice === 'all' ? undefined : choice)
  }
}
