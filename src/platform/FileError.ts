/** Why a file can't be used: it isn't there, the phone is full, something else writes it, its content makes no sense. */
export type FileProblem = 'missing' | 'full' | 'busy' | 'damaged'

export class FileError extends Error {
  override readonly name = 'FileError'

  constructor(
    readonly code: FileProblem,
    message: string,
  ) {
    super(message)
  }

  /** What the browser calls its failures, also after their way out of a worker. */
  static from(error: unknown, path: string): unknown {
    const { name, message, code } = error as { name?: string; message?: string; code?: FileProblem }
    const problem = name === 'FileError' ? code : problems[name ?? '']
    return problem ? new FileError(problem, `${path}: ${message}`) : error
  }
}

const problems: Record<string, FileProblem> = {
  NotFoundError: 'missing',
  QuotaExceededError: 'full',
  NoModificationAllowedError: 'busy',
  InvalidStateError: 'busy', // Safari's word for it
}

/** Whether somebody else has the file open. */
export const isBusy = (error: unknown) => problems[(error as { name?: string }).name ?? ''] === 'busy'
