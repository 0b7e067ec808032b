/** What the caller did wrong, as PostgREST says it. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details: string | null = null,
    readonly hint: string | null = null,
  ) {
    super(message)
  }
}

/** The HTTP status that PostgREST gives an error of the database. */
function statusOf(code: string, isSignedIn: boolean): number {
  if (code === '42501') return isSignedIn ? 403 : 401
  if (code === '23503' || code === '23505') return 409
  if (code === '42P01' || code === '42883') return 404
  return /^(P0001|22|23|42)/.test(code) ? 400 : 500
}

/** The answer to a failed request; none when it is a fault of this program. */
export function describeFailure(error: unknown, isSignedIn: boolean): Response | undefined {
  if (!(error instanceof Error && 'code' in error && typeof error.code === 'string')) return undefined
  const { code, message, status, details, detail, hint } = error as Partial<Refusal> & { code: string; detail?: string }
  return Response.json(
    { code, message, details: details ?? detail ?? null, hint: hint ?? null },
    { status: status ?? statusOf(code, isSignedIn) },
  )
}
