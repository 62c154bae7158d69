// A user who is signed in at two computers can have one data file on both. The later save would win, unseen:
// he says which state goes on, and the other one stays in a dated file.
import { askConfirm } from '../../page/dialogs.ts'
import { localTime } from '../common/days.ts'
import { emptyDb, replaceDb } from './database.ts'
import { qc } from './qc.ts'
import { keepState, storeData } from './saving.ts'
import { commit } from './screen.ts'

let isAsking = false

async function askWhichState(saved: string): Promise<void> {
  if (isAsking) return
  isAsking = true
  const takeOther = await askConfirm(
    `Another computer has saved this data, ${localTime(saved)}.\nWhich state do you go on with? The other one stays in a dated file beside the data file.`,
    { ok: 'The other computer’s', cancel: 'The one shown here' },
  )
  isAsking = false
  if (takeOther) {
    await keepState()
    replaceDb((await qc.load()) ?? emptyDb(), 'start')
  } else await qc.replaceOther()
  commit()
}

export function installOtherComputer(): void {
  storeData.extend(next => async inSteps => {
    try {
      return await next(inSteps)
    } catch (failure) {
      const saved = await qc.savedElsewhere()
      if (!saved) throw failure
      void askWhichState(saved)
      return false
    }
  })
}
