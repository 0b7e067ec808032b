import type { Context } from 'hono'
import type { Env } from '../answers'

/** For others, a picture that its owner has uploaded. Those of other hosts would tell them who looks. */
export function uploadOf(c: Context<Env>, address: string | null): string | undefined {
  if (!address || !URL.canParse(address)) return undefined
  const { pathname } = new URL(address)
  return /^\/assets-host\/uploads\/[\w.-]+$/.test(pathname) ? `${c.var.origin}${pathname}` : undefined
}
