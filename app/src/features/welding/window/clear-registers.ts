// Emptying the welder or the WPS register, which all projects share.
import { plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { html } from '../../../base/page/html.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { confirmTyped } from '../../../base/page/typed-confirmation.ts'

/**
 * Empties a shared register after a typed confirmation. The table describes what can be emptied,
 * and one function does the rest: it looks up the key from the button, counts the records, asks,
 * and then takes the undo state, empties, commits and offers the undo.
 */
interface Register {
  name: string
  records: () => object[]
  recordName: string
  /** What goes, and what it means for the welds. */
  consequence: string
  empty: () => void
}

const REGISTERS: Record<string, Register> = {
  welders: {
    name: 'welder register',
    // A function, because `empty` puts a new array in place; a stored reference would go on
    // showing the old records.
    records: () => db.welders,
    recordName: 'welder',
    consequence:
      'their qualifications and the continuity log, for every project. Welds keep their stamps but will be flagged until welders are added again.',
    // The continuity log goes too, as its entries belong to the welders.
    empty() {
      db.welders = []
      db.continuity = []
    },
  },
  wps: {
    name: 'WPS register',
    records: () => db.wps,
    recordName: 'WPS',
    consequence:
      'for every project. Welds keep their WPS numbers but will be flagged until the register is loaded again.',
    empty() {
      db.wps = []
    },
  },
}

function clearRegister(key: string): void {
  const register = REGISTERS[key]
  // A key that is not in the table does nothing.
  if (!register) return
  const { name, recordName, consequence, empty } = register
  const count = register.records().length
  const records = plural(count, recordName)
  if (count === 0) return toast(`The ${name} is already empty`)
  confirmTyped({
    title: `Clear the ${name}`,
    word: 'DELETE',
    button: 'Clear register',
    body: html`Deletes all ${records}, ${consequence}`,
    run() {
      // Must come before `empty`, or the undo state would hold the register already emptied.
      takeUndo(`${records} deleted`)
      empty()
      commit()
      showUndo(`${records} deleted`)
    },
  })
}

export function installClearRegisters(): void {
  EXT.actions['clear-register'] = button => clearRegister(button.dataset.v ?? '')
}
