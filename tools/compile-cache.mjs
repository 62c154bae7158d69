// Keeps the compiled sources of the last start: this one is a tenth of a second faster.
import module from 'node:module'
import { fileURLToPath } from 'node:url'

// An older Node, which only sets the app up, has no such cache.
module.enableCompileCache?.(fileURLToPath(new URL('../node_modules/.cache/node', import.meta.url)))
