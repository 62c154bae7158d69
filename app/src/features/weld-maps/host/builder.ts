// The Weld Map builder on the host: its window, its folder, and what it asks about projects and their drawings.
import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { basename, dirname, join } from 'node:path'
import type { AppWindow } from '../../../base/desktop/app-window.ts'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { buildPage, type PageFiles } from '../../../base/desktop/page-files.ts'
import { type DocumentStore, type PageServer, servePage } from '../../../base/desktop/page-server.ts'
import { dialogsInTurn } from '../../../base/kernel/host/dialogs-in-turn.ts'
import { storedDocument } from '../../../base/kernel/host/documents.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { productHandlers } from '../../../base/kernel/host/product.ts'
import { tellWorking } from '../../../base/kernel/host/working.ts'
import type { BuilderChannels, BuilderNotices, BuilderQuestions, WeldMapChannels } from '../common/channels.ts'
import { aiAssist } from './ai-assist.ts'
import { DROPPED, drawingHandlers } from './drawing-channels.ts'
import { exportHandlers } from './export-channels.ts'
import { mailHandlers } from './mail-drafts.ts'
import { type ProjectStore, projectStore } from './project-store.ts'
import { weldLogHandlers } from './weld-log-channels.ts'

/** What the channels of the builder are given: the host as its window sees it. */
export interface BuilderHost extends Pick<Host, 'desktop' | 'log' | 'working' | 'longWork' | 'version'> {
  /** The main window. */
  main: Host['window']
  /** Of all that the builder keeps: other programs know it by its name, beside the app's own. */
  folder: string
  store: ProjectStore
}

/**
 * The app's side of the builder. What is declared here outlives a single opening, and at most one
 * builder window is kept at a time.
 */
export function weldMapHandlers(host: Host): Handlers<WeldMapChannels> {
  // Kept when the window closes, so that a later opening uses the built page again.
  let files: Promise<PageFiles> | undefined
  // The promise is kept and not the window itself, so a second request that comes while the first
  // is still opening waits for the same window. Undefined while none is open.
  let window: Promise<AppWindow> | undefined

  async function openBuilder(): Promise<AppWindow> {
    // A sibling of the app's folder: '/data/App' gives '/data/Tolvex Weld Map'.
    const folder = join(dirname(host.folder), 'Tolvex Weld Map')
    const projects = join(folder, 'projects')
    files ??= buildPage('weld-map-window', projects, 'features/weld-maps/window/sheet-painter')
    const log = (message: unknown) => host.log(`weldmap ${message}`)
    // The handlers need `notify` and the server needs the handlers, so this looks up `server` only
    // when it is called. A call before `servePage` has resolved would throw, because the constant
    // is not set by then.
    const notify: PageServer<BuilderNotices, BuilderQuestions>['notify'] = (...notice) => server.notify(...notice)
    const { working, longWork, cancel } = tellWorking((...work) => notify('working', ...work))
    const { version } = host
    // The handlers below get this desktop in place of the host's, so their dialogs go through it.
    // The window itself is still opened by the host's own.
    const desktop = dialogsInTurn(host.desktop, { window: { notify }, working })
    const server = await servePage<BuilderChannels, BuilderNotices, BuilderQuestions>({
      portFile: join(host.folder, 'weld-map-port'),
      files,
      handlers: builderHandlers({
        ...{ main: host.window, folder, store: projectStore(projects), version, log, working, longWork, desktop },
        cancel,
      }),
      documents: drawingFiles(projects),
    })
    // The server already runs at this point. If the window does not open, it has to be closed
    // here, since there is no window whose closing would do it.
    try {
      const opened = await host.desktop.openWindow({ server, folder: host.folder, profile: 'weld-map-browser', log })
      // Not awaited: the opening returns at once, and the cleaning up waits for the window to go.
      void opened.closed.then(() => closed(server))
      return opened
    } catch (failure) {
      closed(server)
      throw failure
    }
  }

  // Forgets the window as well as stopping its server; otherwise the next request would bring a
  // closed window to the front.
  function closed(server: PageServer<BuilderNotices, BuilderQuestions>): void {
    window = undefined
    server.close()
  }

  return {
    async 'weldmap:open'() {
      // Opens only when none is open or opening. The next line runs in either case.
      window ??= openBuilder()
      await (await window).page.bringToFront()
    },
  }
}

/**
 * Runs at each opening of the builder, so the AI settings are read from its folder again each
 * time.
 */
function assistHandlers({ folder, desktop, log }: BuilderHost) {
  const assist = aiAssist(folder, desktop.keys)
  return {
    'wm:assist:status': assist.status,
    'wm:assist:configure': assist.configure,
    // A failed reading is logged here and thrown on, so that the window hears of it too.
    async 'wm:assist:read'(picture) {
      try {
        return await assist.read(picture)
      } catch (failure) {
        log(`assist ${(failure as Error).message}`)
        throw failure
      }
    },
  } satisfies Partial<Handlers<BuilderChannels>>
}

/**
 * `cancel` is split off, and the groups of handlers get the host without it. They are spread into
 * one object, where a later channel of the same name would replace an earlier one.
 */
const builderHandlers = ({ cancel, ...host }: BuilderHost & { cancel(): void }): Handlers<BuilderChannels> => ({
  'working:cancel': cancel,
  ...projectHandlers(host),
  ...drawingHandlers(host),
  ...productHandlers(host),
  ...weldLogHandlers(host),
  ...exportHandlers(host),
  ...assistHandlers(host),
  ...mailHandlers(host),
  'wm:open:path': file => host.desktop.open(file),
  'wm:open:folder': file => host.desktop.showInFolder(file),
})

/**
 * The store's functions are handed over bare, so they must work without `this`.
 */
const projectHandlers = ({ store }: BuilderHost) =>
  ({
    'wm:project:list': store.list,
    'wm:project:create': store.create,
    'wm:project:load': store.load,
    'wm:project:save': store.save,
    'wm:project:delete': store.remove,
    'wm:project:duplicate': store.duplicate,
  }) satisfies Partial<Handlers<BuilderChannels>>

/** The window reads the drawings of its projects, and brings the PDFs that are dropped on it: each in a folder of its own. */
const drawingFiles = (projects: string): DocumentStore => ({
  find: stored => storedDocument(projects, stored),
  async keep(_kind, name, content) {
    // `basename` drops any folders from the given name, so the file stays inside its new folder.
    // `mkdtemp` makes a different folder each time, and two drops of the same name do not
    // overwrite each other.
    const file = join(await mkdtemp(join(tmpdir(), DROPPED)), basename(name))
    // If writing stops early, the iterator leaves the incoming stream undestroyed for its owner to
    // deal with.
    await writeFile(file, content.iterator({ destroyOnReturn: false }))
    return file
  },
})
