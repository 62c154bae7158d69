// A user who is signed in at two computers can have one data file on both. The later save would win, unseen:
// he says which state goes on, and the other one stays in a dated file.
import { askConfirm } from '../../page/dialogs.ts'
import { localTime } from '../common/days.ts'
import { emptyDb, replaceDb } from './database.ts'
import { askHost } from './host.ts'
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
    replaceDb((await askHost('db:load')) ?? emptyDb(), 'start')
  } else await askHost('db:replace-other')
  commit()
}

export function installOtherComputer(): void {
  storeData.extend(next => async inSteps => {
    try {
      return await next(inSteps)
    } catch (failure) {
      const saved = await askHost('db:other')
      if (!saved) throw failure
      void askWhichState(saved)
      return false
    }
  })
}
