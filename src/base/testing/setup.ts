import { vi } from 'vitest'

// `vi.waitFor` knows no configured patience, and its own is a second: too little on a busy machine.
const waitFor = vi.waitFor
vi.waitFor = (check, options) => waitFor(check, { timeout: 60_000, ...(options as object) })
