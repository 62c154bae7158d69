// Brings what `npm start` and `npm test` need and this computer lacks: the packages and a browser.
// Plain JavaScript: the first run is in whatever Node the computer has; the packages bring a current one.
import { execFileSync, execSync } from 'node:child_process'
import { mkdirSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { join, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const ROOT = fileURLToPath(new URL('..', import.meta.url))

if (!packagesAreCurrent()) installPackages()
if (!isCurrentNode()) continueInCurrentNode()
else await provideBrowser()

/** Whether every package of the lock file is there in its version; those of other systems may be absent. */
function packagesAreCurrent() {
  const installed = readPackages('node_modules/.package-lock.json')
  return Object.entries(readPackages('package-lock.json')).every(([path, wanted]) => {
    const found = installed[path]
    return path === '' || (found ? found.version === wanted.version : wanted.optional)
  })
}

function readPackages(file) {
  try {
    return JSON.parse(readFileSync(join(ROOT, file), 'utf8')).packages
  } catch {
    return {}
  }
}

function installPackages() {
  const { npm_node_execpath: node, npm_execpath: npm } = process.env
  if (!npm) fail('The packages are missing. Run: npm start')
  console.log('Installing the packages…')
  moveRunningNodeAway()
  try {
    execFileSync(node, [npm, 'ci', '--loglevel=error', '--no-fund', '--no-audit'], { cwd: ROOT, stdio: 'inherit' })
  } catch {
    fail('The packages could not be installed. Look at the message above; the computer must reach the npm registry.')
  }
}

/** Windows does not delete a running program, yet the installation replaces it: it goes aside, and goes next time. */
function moveRunningNodeAway() {
  const aside = join(ROOT, 'out', 'replaced-node')
  rmSync(aside, { recursive: true, force: true })
  if (process.platform !== 'win32' || !process.execPath.includes(`${sep}node_modules${sep}`)) return
  mkdirSync(aside, { recursive: true })
  renameSync(process.execPath, join(aside, 'node.exe'))
}

/** The app runs as TypeScript and asks for its main module: the younger of the two tells. */
function isCurrentNode() {
  return import.meta.main !== undefined
}

/** npm puts the packages' programs first in the path, so `node` is the new one now. */
function continueInCurrentNode() {
  const version = execSync('node --version', { cwd: ROOT, encoding: 'utf8' }).trim()
  if (version === process.version)
    fail(`Node ${version} is too old for Tolvex ZOD. Install the current one from nodejs.org.`)
  try {
    execSync('node tools/setup.mjs', { cwd: ROOT, stdio: 'inherit' })
  } catch {
    process.exit(1)
  }
}

async function provideBrowser() {
  const { BROWSER_SETTING, findBrowser, noBrowser } = await import('../app/src/desktop/browser.ts')
  if (findBrowser()) return
  const mayInstall = process.platform === 'linux' && process.getuid() === 0
  if (!mayInstall || process.env[BROWSER_SETTING]) fail(noBrowser())
  console.log('Installing Chromium, whose engine shows the windows (apt-get install chromium)…')
  const apt = args =>
    execFileSync('apt-get', args, {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  try {
    apt(['update', '-qq'])
    // Another installation may be under way, such as the system's own updates.
    apt(['install', '-o', 'DPkg::Lock::Timeout=300', '-qq', '--yes', '--no-install-recommends', 'chromium'])
  } catch {
    fail(noBrowser())
  }
  if (!findBrowser()) fail(noBrowser())
}

function fail(sentence) {
  console.error(sentence)
  process.exit(1)
}
