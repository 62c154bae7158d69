// The command that `npm start` runs: the host, with the window that it serves.

import { mkdirSync, readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { type AppWindow, closeWindows, openWindow } from './src/base/desktop/app-window.ts'
import { hasDisplay } from './src/base/desktop/browser.ts'
import type { Handlers } from './src/base/desktop/common/bridge.ts'
import type { Desktop } from './src/base/desktop/desktop.ts'
import { holdFolder, leaveFolders } from './src/base/desktop/one-instance.ts'
import { buildPage } from './src/base/desktop/page-files.ts'
import { type PageServer, servePage } from './src/base/desktop/page-server.ts'
import { keepPrintingProfile } from './src/base/desktop/printing.ts'
import { systemDesktop } from './src/base/desktop/system-desktop.ts'
import type { AppChannels, AppNotices, AppQuestions } from './src/base/kernel/common/channels.ts'
import { backupHandlers } from './src/base/kernel/host/backups.ts'
import { dataFileHandlers, dataFileIn } from './src/base/kernel/host/data-file.ts'
import { dialogsInTurn } from './src/base/kernel/host/dialogs-in-turn.ts'
import { documentHandlers } from './src/base/kernel/host/documents.ts'
import { makeOwnFolder } from './src/base/kernel/host/files.ts'
import { migrateFromOldName } from './src/base/kernel/host/former-folder.ts'
import type { Host } from './src/base/kernel/host/host.ts'
import { attachHandlers, documentStore } from './src/base/kernel/host/keep-document.ts'
import { productHandlers } from './src/base/kernel/host/product.ts'
import { supportLog } from './src/base/kernel/host/support-log.ts'
import { tellWorking } from './src/base/kernel/host/working.ts'
import { PRODUCT } from './src/base/product.ts'
import { exportHandlers } from './src/base/reports/host/exports.ts'
import { BRIDGE, runBridge } from './src/features/connector/host/bridges.ts'
import { connectorHandlers } from './src/features/connector/host/connector.ts'
import { intakeHandlers } from './src/features/intake/host/documents.ts'
import { itpHandlers } from './src/features/itp/host/itp.ts'
import { draftHandlers } from './src/features/mail/host/drafts.ts'
import { receivedHandlers } from './src/features/mail/host/received.ts'
import { materialHandlers } from './src/features/materials/host/certificates.ts'
import { scheduleHandlers } from './src/features/schedule/host/schedule.ts'
import { sharingHandlers } from './src/features/sharing/host/sharing.ts'
import { documentsIn, teamPhoto } from './src/features/sharing/host/team-link.ts'
import { specHandlers } from './src/features/specs/host/specs.ts'
import { supportHandlers } from './src/features/support/host/support.ts'
import { weldMapHandlers } from './src/features/weld-maps/host/builder.ts'
import { isometricHandlers } from './src/papers/isometrics/host/isometrics.ts'

/**
 * The path starts from this module's own folder, so the working directory of the start does not
 * matter. It is read while the module loads, for tests that import `startHost` too.
 */
const VERSION: string = JSON.parse(readFileSync(join(import.meta.dirname, '../package.json'), 'utf8')).version

/** Every channel of the main window, each answered by its feature. */
const mainHandlers = (host: Host, cancelWork: () => void, releaseKey?: string): Handlers<AppChannels> => ({
  'working:cancel': cancelWork,
  ...dataFileHandlers(host),
  ...backupHandlers(host),
  ...documentHandlers(host),
  ...attachHandlers(host),
  ...productHandlers(host),
  ...exportHandlers(host),
  ...intakeHandlers(host),
  ...materialHandlers(),
  ...specHandlers(host),
  ...scheduleHandlers(host),
  ...itpHandlers(host),
  ...isometricHandlers(host),
  ...weldMapHandlers(host),
  ...draftHandlers(host),
  ...receivedHandlers(host),
  ...sharingHandlers(host),
  ...connectorHandlers(host),
  ...supportHandlers(host, releaseKey),
})

/** The host without its window: the tests bring their own. */
export async function startHost(
  folder: string,
  desktop: Desktop,
  /** Signs the updates that a test offers. */
  releaseKey?: string,
): Promise<PageServer<AppNotices, AppQuestions>> {
  // Taken here as well as in `startApp`, because this function also runs without it.
  const { log } = supportLog(folder)
  // Some features are at work before it is there.
  let server: PageServer<AppNotices, AppQuestions> | undefined
  // The three members look at `server` when they are called, not when this object is made, so
  // features can hold it before `servePage` has answered. Until then a notice is dropped, a
  // question is rejected and `isHeard` is false.
  const window: Host['window'] = {
    notify: (...notice) => server?.notify(...notice),
    ask: (...question) => server?.ask(...question) ?? Promise.reject(new Error('The window is not open yet.')),
    isHeard: () => server?.isHeard() ?? false,
  }
  // They move to the team folder while the data are shared.
  const documents = () => documentsIn(folder)
  // The store gets the function rather than its present result, so that it can ask again after the
  // documents have moved.
  const store = documentStore(documents)
  // Progress goes out as the notice `working`, and the window's channel `working:cancel` comes
  // back to `cancel`.
  const { working, longWork, cancel } = tellWorking((...work) => window.notify('working', ...work))
  const host: Host = {
    folder,
    version: VERSION,
    desktop: dialogsInTurn(desktop, { window, working }),
    window,
    documents,
    log,
    working,
    longWork,
  }
  // With `recursive` a folder that exists is no error, and missing parents are made as well.
  mkdirSync(folder, { recursive: true })
  // This assignment connects `window` above to the page. In `documents` the spread comes first, so
  // that the `find` after it replaces the store's own: the team's photo is taken if there is one,
  // and only null or undefined falls back to `store.find`.
  server = await servePage({
    portFile: join(folder, 'window-port'),
    files: buildPage('main-window', dataFileIn(folder)),
    handlers: mainHandlers(host, cancel, releaseKey),
    documents: { ...store, find: async stored => (await teamPhoto(folder, stored)) ?? store.find(stored) },
    first: 'db:load',
  })
  // The page may still be building: `buildPage` is not awaited here, and `startApp` waits for
  // `server.files` itself.
  return server
}

/**
 * Runs the app from claiming the folder to ending the process. The order matters: the folder is
 * claimed before the log, the migration and the host use it, and the server outlives the windows,
 * which save through it.
 */
async function startApp(): Promise<void> {
  const folder = userDataFolder()
  makeOwnFolder(folder)
  let window: AppWindow | undefined
  // The callback reads `window` when it is called, so a second start that comes before the window
  // is open brings nothing to the front, and does not fail either.
  if (!(await holdFolder(folder, () => void window?.page.bringToFront()))) {
    console.log(`${PRODUCT} is running already: its window comes to the front.`)
    return
  }
  // With these two listeners Node no longer ends the process on a stray failure: it is logged and
  // the app goes on. Anything can be thrown, hence the fallback for values without a stack.
  const { log } = supportLog(folder)
  process.on('uncaughtException', failure => log(`main error: ${failure?.stack ?? failure}`))
  process.on('unhandledRejection', failure => log(`main rejection: ${(failure as Error)?.stack ?? failure}`))
  // Comes before `startHost`, whose handlers work in the same folder.
  migrateFromOldName(folder)
  log(`start ${VERSION}`)
  keepPrintingProfile(folder)
  // The server has to be there first, since the window loads its address and needs its cookie.
  const server = await startHost(folder, systemDesktop)
  // A page that cannot be built ends the start with its own message.
  ;[window] = await Promise.all([openWindow({ server, folder, profile: 'browser', log }), server.files])
  // A signal closes the window as its button does, saving first. Each listener serves once, so a
  // second Ctrl+C meets Node's default and ends the process at once, even while a save hangs.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => void window?.close())
  // The window is headless here. Waiting for a first element in `#main` keeps the message back
  // until the page shows something.
  if (!hasDisplay()) {
    await window.page.waitForSelector('#main > *')
    console.log(NO_DISPLAY)
  }
  // Also ends when the browser itself goes away. Other windows may still be open then, so
  // `closeWindows` lets them save, and waits if a user keeps one open. Only then may the server
  // close, because the question `save-now` travels through it.
  await window.closed
  await closeWindows()
  server.close()
  leaveFolders()
  // Ends the process even if a timer or a connection would still keep Node alive.
  process.exit()
}

const NO_DISPLAY = `${PRODUCT} is running, but this computer has no display to show its window on.
A picture of a screen, with the demo project:  npm run shot -- dashboard dashboard.png
Ctrl+C ends the app.`

function userDataFolder(): string {
  const { APPDATA, XDG_CONFIG_HOME } = process.env
  if (process.platform === 'win32') return join(APPDATA ?? join(homedir(), 'AppData/Roaming'), PRODUCT)
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support', PRODUCT)
  // `||` treats an empty variable like a missing one. Without it, a home of `/home/ann` gives
  // `/home/ann/.config` and the product's folder in it.
  return join(XDG_CONFIG_HOME || join(homedir(), '.config'), PRODUCT)
}

// True only for the module that Node was started with, so importing `startHost` starts no app.
if (import.meta.main) {
  // The first two entries are Node and the script. The folder argument counts for the bridge
  // alone, as `startApp` works out its own.
  const [option, folder = userDataFolder()] = process.argv.slice(2)
  const run = option === BRIDGE ? runBridge(folder) : startApp()
  // A start that fails shows its message without a stack. The explicit exit is needed because a
  // server or browser already started could keep the process running.
  run.catch(failure => {
    console.error(failure.message)
    process.exit(1)
  })
}
