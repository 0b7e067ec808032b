import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import type { ArticleCategory } from '#/model/articles/ArticleCategory'
import { ArticleCategoryProvider } from '#/model/libraries/ArticleCategoryProvider'
import { useDeletionQuestion } from '#/ui/dialog'
import { Loading } from '#/ui/loading'
import { Sheets } from '#/ui/sheet'
import { Toasts } from '#/ui/toast'
import { CategoryForm } from './CategoryForm'

/** Makes, renames and deletes groups of articles. */
export function useCategoryActions() {
  const sprintf = useSprintf()
  const confirmDeletion = useDeletionQuestion()
  const loading = useService(Loading)
  const sheets = useService(Sheets)
  const categories = useService(ArticleCategoryProvider)
  const { showToast } = useService(Toasts)
  return {
    /** Answers with the id of the new group, or nothing when the learner made none. */
    create(): Promise<string | undefined> {
      return sheets.showCustomModalBottomSheet<string>(
        ({ close }) => {
          const save = async (name: string) => {
            const id = await categories.createCategory(name)
            if (id === undefined) return false
            showToast(sprintf('Create group successfully'))
            close(id)
            return true
          }
          return <CategoryForm onSave={save} onClose={close} />
        },
        { title: sprintf('Create Group') },
      )
    },

    rename(category: ArticleCategory) {
      const save = async (name: string) => {
        const isSaved = await categories.updateCategoryName(category, name)
        showToast(sprintf(isSaved ? 'Update group name successfully' : 'Operation failed'))
        return isSaved
      }
      void sheets.showCustomModalBottomSheet(
        ({ close }) => <CategoryForm present={category.name} onSave={save} onClose={close} />,
        { title: sprintf('Rename Group') },
      )
    },

    async remove(category: ArticleCategory) {
      const isConfirmed = await confirmDeletion(sprintf('Are you sure you want to delete the group?'))
      if (isConfirmed) await loading.during(categories.removeCategory(category))
    },
  }
}
