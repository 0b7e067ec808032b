import { beforeEach } from 'vitest'
import { cleanup } from 'vitest-browser-react'
import '#/ui/theme/base.css'

// All test files share one page, and the library itself cleans up after the first of them only.
beforeEach(cleanup)
