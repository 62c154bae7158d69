// `npm test`: types, lint, then every test. Names after it run these test files alone:
//   npm test -- app/src/features/welding
import { spawnSync } from 'node:child_process'
import { globSync, mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const ROOT = join(import.meta.dirname, '..')
const chosen = process.argv.slice(2)
/** What the tests leave there goes with it. */
const temporary = mkdtempSync(join(tmpdir(), 'tests-'))
process.on('exit', () => rmSync(temporary, { recursive: true, force: true, maxRetries: 3 }))
Object.assign(process.env, { TMPDIR: temporary, TEMP: temporary, TMP: temporary })

run('Types', ['node_modules/typescript/bin/tsc', '-b'])
run('Lint', ['node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings'])
run('Tests', [
  '--test',
  // On a busy machine the longest take seven minutes.
  '--test-timeout=900000',
  // A test that ran out of time leaves its app open, and the run would never end.
  '--test-force-exit',
  '--test-global-setup=app/src/base/desktop/testing/shared-browser.ts',
  ...(chosen.length ? chosen.flatMap(testsIn) : ['app/**/*.test.ts', 'tools/**/*.test.ts']),
])

function testsIn(place: string): string[] {
  const isFolder = statSync(join(ROOT, place)).isDirectory()
  return isFolder ? globSync(`${place}/**/*.test.ts`, { cwd: ROOT }) : [place]
}

/** The first that fails ends the run: what follows would only repeat it. */
function run(name: string, options: string[]): void {
  const started = performance.now()
  const { status } = spawnSync(process.execPath, options, { cwd: ROOT, stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
  console.log(`${name}: ${((performance.now() - started) / 1000).toFixed(1)} s`)
}
