import type { InferOutput } from 'valibot'
import { record } from '#/base/schema'
import type { Sprintf } from '#/i18n/AppLocalizations'
import { amount } from '#/model/studytime/StudyStats'

/** What became of several articles at once. */
export type BatchResult = InferOutput<typeof batchResultSchema>
export const batchResultSchema = record({ success: amount, failed: amount, total: amount })

export const BatchResult = {
  getToastMessage({ success, failed }: BatchResult, sprintf: Sprintf, { isDelete = false } = {}): string {
    if (failed === 0 && success > 0) return sprintf(isDelete ? 'Removed %s articles' : 'Added %s articles', success)
    if (success === 0 && failed > 0) return sprintf('Operation failed')
    return sprintf('Success: %1s, Failed: %2s', success, failed)
  },
}
