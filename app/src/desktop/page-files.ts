// The files of a window's page, made from the sources when the app starts: script, styles, fonts, icons.
import { readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { build } from 'esbuild'

const SOURCES = join(import.meta.dirname, '..')

/** Each file by the address that the page asks for; '' is the page itself. */
export type PageFiles = Map<string, { type: string; content: string | Uint8Array }>

/** `name` is that of the page's html and script in the folder of the sources. */
export async function buildPage(name: string): Promise<PageFiles> {
  const [html, icons, bundle] = await Promise.all([
    readFile(join(SOURCES, `${name}.html`), 'utf8'),
    iconSymbols(),
    build({
      entryPoints: [
        { in: join(SOURCES, `${name}.ts`), out: name },
        { in: join(SOURCES, 'page/styles/index.css'), out: name },
        { in: join(SOURCES, 'page/bridge-worker.ts'), out: 'bridge-worker' },
      ],
      bundle: true,
      write: false,
      outdir: '/',
      format: 'esm',
      target: 'esnext',
      charset: 'utf8',
      sourcemap: 'linked',
      loader: { '.woff2': 'file' },
      logLevel: 'error',
    }),
  ])
  const files: PageFiles = new Map(
    bundle.outputFiles.map(file => {
      const path = basename(file.path)
      return [path, { type: typeOf(path), content: file.contents }]
    }),
  )
  files.set('favicon.ico', { type: 'image/svg+xml', content: await readFile(join(SOURCES, 'assets/icon.svg')) })
  files.set('', { type: HTML, content: html.replace('<!-- icons -->', icons) })
  return files
}

const HTML = 'text/html; charset=utf-8'
const TYPES: Record<string, string> = {
  js: 'text/javascript; charset=utf-8',
  css: 'text/css; charset=utf-8',
  map: 'application/json',
  woff2: 'font/woff2',
}

const typeOf = (path: string): string => TYPES[path.slice(path.lastIndexOf('.') + 1)]!

/** Every icon once, for <use href="#i-name">. */
async function iconSymbols(): Promise<string> {
  // The table belongs to the page's sources, which the host's may not import.
  const { ICONS } = (await import(pathToFileURL(join(SOURCES, 'page/icons.ts')).href)) as {
    ICONS: Record<string, string>
  }
  const folder = join(SOURCES, '../../node_modules/lucide-static/icons')
  const symbols = Object.entries(ICONS).map(async ([name, drawing]) => {
    const svg = await readFile(join(folder, `${drawing}.svg`), 'utf8')
    const shapes = svg.slice(svg.indexOf('>', svg.indexOf('<svg')) + 1, svg.lastIndexOf('</svg>'))
    return `<symbol id="i-${name}" viewBox="0 0 24 24">${shapes.replace(/\s+/g, ' ')}</symbol>`
  })
  return `<svg hidden>${(await Promise.all(symbols)).join('')}</svg>`
}
