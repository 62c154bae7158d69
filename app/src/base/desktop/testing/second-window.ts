// The page of second-window.test.ts: it has a file kept, and shows what its own host says and what the file holds.
import { connect } from '../../page/bridge.ts'
import { keepFile, storedUrl } from '../../page/files.ts'

const { answer, askHost } = connect<Channels, unknown, Questions>()

export interface Channels {
  drawing: () => string
}
export interface Questions {
  'save-now': () => boolean
  'close-unsaved': () => boolean
}

answer('save-now', () => true)
answer('close-unsaved', () => true)

const stored = await keepFile('photos', new File(['Sheet 1 of 2'], 'Łódź 50% #1?.txt'))
const kept = await fetch(storedUrl(stored))
document.getElementById('said')!.textContent = `${await askHost('drawing')}: ${await kept.text()}`
