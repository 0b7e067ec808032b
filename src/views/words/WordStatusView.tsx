import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import { EmptyView, StatusView } from '#/ui/loading'
import { FirstWordsView, useAreFirstWordsComing } from '#/views/databases/FirstWordsView'

interface WordStatusViewProps {
  status: 'loading' | 'ready' | 'failed'
  /** Why it failed. */
  message: string
  onRetry: () => void
  /** What can be done about a word that nobody knows. */
  children?: ReactNode
}

/** What stands in the place of a word that isn't there: yet, at all, or because nobody could be asked. */
export function WordStatusView({ status, message, onRetry, children }: WordStatusViewProps) {
  const sprintf = useSprintf()
  const areFirstWordsComing = useAreFirstWordsComing()
  if (status === 'loading' && areFirstWordsComing) return <FirstWordsView />
  return (
    <StatusView status={status === 'loading' ? status : 'ready'} onRetry={onRetry}>
      <EmptyView isSearch text={sprintf('No Data')} hint={message}>
        {status === 'failed' ? (
          <Button variant="outlined" onClick={onRetry}>
            {sprintf('Retry')}
          </Button>
        ) : (
          children
        )}
      </EmptyView>
    </StatusView>
  )
}
