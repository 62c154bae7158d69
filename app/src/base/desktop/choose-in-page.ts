// Choosing files to open with the browser's own dialog, which on Windows opens at once and in front.
// PowerShell, the other way to a dialog there, needs seconds, and many companies restrict it.
import { setTimeout } from 'node:timers/promises'
import type { Page } from 'puppeteer-core'
import type { FileType } from './desktop.ts'

/** None when the user cancels. */
export async function chooseInPage(page: Page, type: FileType, several = false): Promise<string[]> {
  const driver = await page.createCDPSession()
  const accept = type.extensions.map(extension => `.${extension}`).join()
  const run = async (expression: string) =>
    (await driver.send('Runtime.evaluate', { expression, userGesture: true })).result

  await run(`{
    delete window.chosenFiles
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept: ${JSON.stringify(accept)}, multiple: ${several} })
    input.oninput = input.oncancel = () => { window.chosenFiles = input.files }
    input.click()
  }`)
  let count: number | undefined
  // The driver gives up a question that stays open longer than a user may think.
  while (count === undefined) {
    await setTimeout(100)
    count = (await run('window.chosenFiles?.length')).value
  }
  const paths: string[] = []
  for (let at = 0; at < count; at++) {
    const { objectId } = await run(`window.chosenFiles[${at}]`)
    paths.push((await driver.send('DOM.getFileInfo', { objectId: objectId! })).path)
  }
  await driver.detach()
  return paths
}
