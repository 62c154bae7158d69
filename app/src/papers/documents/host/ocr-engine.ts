// Starts the OCR engine. Its data come with the app, and nothing is downloaded.
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { createWorker, OEM, type Worker, type WorkerOptions } from 'tesseract.js'

/** Reads words. How the page is laid out is set before each. */
export async function startReader(): Promise<Worker> {
  const reader = await start('eng', OEM.LSTM_ONLY)
  await reader.setParameters({ preserve_interword_spaces: '1', user_defined_dpi: '300' })
  return reader
}

/** Without an error handler an unreadable picture would end the host. */
function start(data: string, engine: OEM, options: Partial<WorkerOptions> = {}): Promise<Worker> {
  const home = dirname(fileURLToPath(import.meta.resolve(`@tesseract.js-data/${data}/package.json`)))
  const langPath = `${home}/${engine === OEM.LSTM_ONLY ? '4.0.0_best_int' : '4.0.0'}`
  return new Promise((resolve, errorHandler) => {
    createWorker(data, engine, { ...options, langPath, cacheMethod: 'none', errorHandler }).then(resolve, errorHandler)
  })
}

/** A grey picture as the engine takes it, one byte for each pixel. */
export const pictureFile = (width: number, height: number, grey: Uint8Array): Buffer =>
  Buffer.concat([Buffer.from(`P5\n${width} ${height}\n255\n`), grey])
