// The files of a window's page, made from the sources when the app starts: script, styles, fonts, icons.
import { readFile } from 'node:fs/promises'
import { SourceMap } from 'node:module'
import { basename, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build, stop } from 'esbuild'

const SOURCES = join(import.meta.dirname, '../..')

/** Each file by the address that the page asks for; '' is the page itself. */
export type PageFiles = Map<string, PageFile>

export interface PageFile {
  type: string
  content: string | Uint8Array
  /** A worker that may run WebAssembly, which the page itself may not. */
  runsWasm?: boolean
}

/** What a window shows after its page has crashed. */
export const STOPPED = 'stopped'

/**
 * `page` is the path of its html, script and style in the folder of the sources; the html takes both by their name.
 * `worker` is one that runs WebAssembly for it.
 */
export async function buildPage(page: string, dataFile: string, worker?: string): Promise<PageFiles> {
  const name = basename(page)
  const [html, stopped, icon, icons, bundle] = await Promise.all([
    readFile(join(SOURCES, `${page}.html`), 'utf8'),
    readFile(join(SOURCES, 'base/page/stopped.html'), 'utf8'),
    readFile(join(SOURCES, 'base/page/icon.svg')),
    iconSymbols(),
    bundleSources(page, name, worker),
  ])
  const files: PageFiles = new Map([
    ['', { type: HTML, content: html.replace('<!-- icons -->', () => icons) }],
    [
      STOPPED,
      {
        type: HTML,
        content: stopped.replace('window.css', `${name}.css`).replace('<!-- data file -->', () => escaped(dataFile)),
      },
    ],
    ['favicon.ico', { type: 'image/svg+xml', content: icon }],
  ])
  for (const { path, contents } of bundle.outputFiles) {
    const file = basename(path)
    const runsWasm = worker !== undefined && file === `${basename(worker)}.js`
    files.set(file, { type: TYPES[file.slice(file.lastIndexOf('.') + 1)]!, content: contents, runsWasm })
  }
  return files
}

const HTML = 'text/html; charset=utf-8'
const TYPES: Record<string, string> = {
  js: 'text/javascript; charset=utf-8',
  css: 'text/css; charset=utf-8',
  map: 'application/json',
  woff2: 'font/woff2',
}

let bundling = 0

function bundleSources(page: string, name: string, worker?: string) {
  bundling++
  return build({
    entryPoints: [
      { in: join(SOURCES, `${page}.ts`), out: name },
      { in: join(SOURCES, `${page}.css`), out: name },
      { in: join(SOURCES, 'base/page/bridge-worker.ts'), out: 'bridge-worker' },
      ...(worker ? [{ in: join(SOURCES, `${worker}.ts`), out: basename(worker) }] : []),
    ],
    bundle: true,
    write: false,
    outdir: '/',
    format: 'esm',
    target: 'esnext',
    charset: 'utf8',
    sourcemap: 'linked',
    loader: { '.woff2': 'file' },
    logLevel: 'silent',
  }).finally(() => {
    // Its program would run as long as the app, and Windows replaces none that runs: an update would fail halfway.
    if (--bundling === 0) return stop()
  })
}

/** Every icon once, for <use href="#i-name">. */
async function iconSymbols(): Promise<string> {
  // The table belongs to the page's sources, which the host's may not import.
  const { ICONS }: { ICONS: Record<string, string> } = await import(
    pathToFileURL(join(SOURCES, 'base/page/icons.ts')).href
  )
  const folder = join(SOURCES, '../../node_modules/lucide-static/icons')
  const symbols = Object.entries(ICONS).map(async ([name, drawing]) => {
    const svg = await readFile(join(folder, `${drawing}.svg`), 'utf8')
    const shapes = svg.slice(svg.indexOf('>', svg.indexOf('<svg')) + 1, svg.lastIndexOf('</svg>'))
    return `<symbol id="i-${name}" viewBox="0 0 24 24">${shapes.replace(/\s+/g, ' ')}</symbol>`
  })
  return `<svg hidden>${(await Promise.all(symbols)).join('')}</svg>`
}

export const escaped = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

/** Names the source file and line wherever a text names a place in the page's script. */
export function withSources(text: string, files: PageFiles): string {
  return text.replace(/http:\/\/[^\s/]+\/([\w-]+\.js):(\d+):(\d+)/g, (place, script, line, column) => {
    const map = files.get(`${script}.map`)
    if (!map) return place
    const source = new SourceMap(JSON.parse(Buffer.from(map.content).toString())).findOrigin(
      Number(line),
      Number(column),
    )
    return 'fileName' in source ? `${basename(source.fileName)}:${source.lineNumber}` : place
  })
}
