// All that measuring and test equipment adds to the window.
import { EXT } from '../../../base/kernel/window/registry.ts'

export function installInstruments(): void {
  EXT.lists.equipment = {
    always: {
      ...{ number: '', type: '', make: '', model: '', serial: '', calDate: '', calDue: '', status: 'In service' },
      calHistory: [{ date: '', due: '', asFound: 'In tolerance' }],
    },
  }
}
