// Choosing files to open, with the browser's own dialog: it is the system's, and belongs to the window.
import type { Page } from 'puppeteer-core'
import type { FileType } from './desktop.ts'

export async function chooseFiles(page: Page, dialog: { type: FileType; several?: boolean }): Promise<string[]> {
  const accept = dialog.type.extensions.map(extension => `.${extension}`).join()
  const driver = await page.createCDPSession()
  try {
    // The browser shows the dialog only for a touch of the user, which userGesture stands for.
    const chosen = await driver.send('Runtime.evaluate', {
      expression: `(${askInPage})(${JSON.stringify(accept)}, ${Boolean(dialog.several)})`,
      awaitPromise: true,
      userGesture: true,
    })
    const files = await driver.send('Runtime.getProperties', { objectId: chosen.result.objectId!, ownProperties: true })
    const objects = files.result.filter(file => /^\d+$/.test(file.name)).map(file => file.value!.objectId!)
    const details = await Promise.all(objects.map(objectId => driver.send('DOM.getFileInfo', { objectId })))
    return details.map(detail => detail.path)
  } finally {
    await driver.detach().catch(() => {})
  }
}

/** Runs in the page, as text: the host's sources know no page. */
const askInPage = `(accept, multiple) => new Promise(resolve => {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple })
  input.onchange = () => resolve([...input.files])
  input.oncancel = () => resolve([])
  input.click()
})`
