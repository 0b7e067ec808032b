import { ensureApp } from '../../backend/build'

// In a process of its own: the one that measures would clear its memory of the build meanwhile, with all cores.
await ensureApp()
