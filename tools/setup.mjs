// Brings what `npm start` and `npm test` need and this computer lacks: the packages and a browser.
// Plain JavaScript: the first run is in whatever Node the computer has; the packages bring a current one.
import { execFileSync, execSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import './compile-cache.mjs'

const ROOT = fileURLToPath(new URL('..', import.meta.url))

if (!packagesAreCurrent()) installPackages()
if (!isCurrentNode()) continueInCurrentNode()
else {
  await provideBrowser()
  await provideDialogs()
}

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
    const options = [npm, 'ci', '--loglevel=error', '--no-fund', '--no-audit']
    // Companies that inspect encrypted traffic have a certificate of their own, which only the system knows.
    const env = { ...process.env, NODE_USE_SYSTEM_CA: '1' }
    execFileSync(node, options, { cwd: ROOT, stdio: 'inherit', env })
    quoteFolderOfNode()
  } catch {
    fail('The packages could not be installed. Look at the message above; the computer must reach the npm registry.')
  }
}

/** Windows does not delete a running program, yet the installation replaces it: it goes aside, and goes later. */
function moveRunningNodeAway() {
  const aside = join(ROOT, 'out', 'replaced-node')
  try {
    rmSync(aside, { recursive: true, force: true })
  } catch {
    // The app still runs on one that was set aside before.
  }
  if (process.platform !== 'win32' || !process.execPath.includes(`${sep}node_modules${sep}`)) return
  mkdirSync(aside, { recursive: true })
  renameSync(process.execPath, join(aside, `node-${Date.now()}.exe`))
}

/** npm's own script for Windows breaks in a folder such as "QA & QC". */
function quoteFolderOfNode() {
  const script = join(ROOT, 'node_modules', '.bin', 'node.cmd')
  if (!existsSync(script)) return
  writeFileSync(script, readFileSync(script, 'utf8').replace(/^SET dp0=%~dp0(?=\r?$)/m, 'SET "dp0=%~dp0"'))
}

/** The app runs as TypeScript and asks for its main module: the younger of the two tells. */
function isCurrentNode() {
  return import.meta.main !== undefined
}

/** npm puts the packages' programs first in the path, so `node` is the new one now. */
function continueInCurrentNode() {
  let version = versionOfNode()
  if (!version && installFromDebian('libatomic1', 'which the new Node needs')) version = versionOfNode()
  if (!version) {
    // Left there, it would be the Node of the next try, which could not even say this.
    rmSync(join(ROOT, 'node_modules'), { recursive: true })
    fail(
      process.platform === 'win32'
        ? 'Windows does not let programs run from this folder. Ask your administrator to allow it.'
        : 'The new Node does not start: it needs the library libatomic (on Debian: sudo apt install libatomic1).',
    )
  }
  if (version === process.version)
    fail(`Node ${version} is too old for Tolvex ZOD. Install the current one from nodejs.org.`)
  try {
    execSync('node tools/setup.mjs', { cwd: ROOT, stdio: 'inherit' })
  } catch {
    process.exit(1)
  }
}

function versionOfNode() {
  try {
    return execSync('node --version', { cwd: ROOT, encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim()
  } catch {
    return undefined
  }
}

async function provideBrowser() {
  const { BROWSER_SETTING, findBrowser, noBrowser } = await import('../app/src/base/desktop/browser.ts')
  if (findBrowser()) return
  if (!process.env[BROWSER_SETTING]) installFromDebian('chromium', 'whose engine shows the windows')
  if (!findBrowser()) fail(noBrowser())
}

/** Without them nothing can be opened or exported; the app says so, and what to install. */
async function provideDialogs() {
  const { lacksDialogs } = await import('../app/src/base/desktop/file-dialogs.ts')
  if (lacksDialogs()) installFromDebian('zenity', 'whose dialogs choose files')
}

/** False where the system has no such packages, or this user may not install them. */
function installFromDebian(name, purpose) {
  if (process.platform !== 'linux' || process.getuid() !== 0) return false
  console.log(`Installing ${name}, ${purpose} (apt-get install ${name})…`)
  // Another installation may be under way, such as the system's own updates.
  const install = ['install', '-o', 'DPkg::Lock::Timeout=300', '-qq', '--yes', '--no-install-recommends', name]
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  try {
    for (const step of [['update', '-qq'], install]) execFileSync('apt-get', step, { env, stdio: 'pipe' })
    return true
  } catch (failure) {
    console.error(String(failure.stderr))
    return false
  }
}

function fail(sentence) {
  console.error(sentence)
  process.exit(1)
}
