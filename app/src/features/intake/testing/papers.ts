// Papers as they reach a QC manager, printed by the app, and the way in which a test drops them on the window.
import { renderPdf } from '../../../base/desktop/printing.ts'
import type { TestApp } from '../../../base/desktop/testing/open-app.ts'

const STYLE = `<style>body { font: 12px sans-serif } table { border-collapse: collapse; margin: 12px 0 }
  td { border: 1px solid #555; padding: 4px 14px }</style>`

export const tableOf = (rows: readonly (readonly string[])[]): string =>
  `<table>${rows.map(row => `<tr>${row.map(cell => `<td>${cell}</td>`).join('')}</tr>`).join('')}</table>`

export const ndeReport = (
  { method = 'Radiographic', number = 'RT-101', date = '2026-06-02' },
  rows: string[][],
): string =>
  `${STYLE}<h2>${method} Examination Report</h2><p>Report No: ${number}</p><p>Date: ${date}</p><p>Technician: Ann Moss, Level II</p>
    ${tableOf([['Weld No', 'Drawing', 'Welder', 'Result'], ...rows])}`

export const printed = (html: string): Promise<Uint8Array> => renderPdf(html, false, true)

/** Drops files on the window as from a folder. */
export async function drop({ page }: TestApp, files: Record<string, Uint8Array | string>): Promise<void> {
  const given = Object.entries(files).map(([name, content]) => [name, Buffer.from(content).toString('base64')] as const)
  await page.evaluate(all => {
    const dataTransfer = new DataTransfer()
    for (const [name, content] of all)
      dataTransfer.items.add(new File([Uint8Array.from(atob(content), sign => sign.charCodeAt(0))], name))
    document.body.dispatchEvent(new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer }))
  }, given)
}
