// Starts the OCR engine for running text. Its data come with the app, and nothing is downloaded.
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { createWorker, OEM, type Worker } from 'tesseract.js'

/** How the page is laid out is set before each. Without an error handler an unreadable picture would end the host. */
export async function startReader(): Promise<Worker> {
  const home = dirname(fileURLToPath(import.meta.resolve('@tesseract.js-data/eng/package.json')))
  const options = { langPath: join(home, '4.0.0_best_int'), cacheMethod: 'none' }
  const reader = await new Promise<Worker>((resolve, errorHandler) => {
    createWorker('eng', OEM.LSTM_ONLY, { ...options, errorHandler }).then(resolve, errorHandler)
  })
  await reader.setParameters({ preserve_interword_spaces: '1', user_defined_dpi: '300' })
  return reader
}

/** A grey picture as the engine takes it, one byte for each pixel. */
export const pictureFile = (width: number, height: number, grey: Uint8Array): Buffer =>
  Buffer.concat([Buffer.from(`P5\n${width} ${height}\n255\n`), grey])
