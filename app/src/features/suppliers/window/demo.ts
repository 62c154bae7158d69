// A supplier for the demo project. He goes with the last receipt that names him, so that nobody buys from him.
import { inDays } from '../../../base/kernel/common/days.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { removeDemoEntries } from '../../welding/window/demo-removal.ts'
import type { SupplierRecord } from '../common/records.ts'

/** By his id he is known again. */
const DEMO_SUPPLIER = 'demo-steel'

const ago = (days: number): string => inDays(-days)

const steel = (): SupplierRecord => ({
  id: DEMO_SUPPLIER,
  name: 'Demo Steel',
  location: 'Houston, TX',
  contact: '',
  status: 'Approved',
  approved: ago(300),
  reviewDue: ago(-65),
  iso: 'Yes',
  isoExpires: ago(-400),
  stamps: '',
  basis: '',
  notes: '',
  scopes: ['Pipe', 'Fittings', 'Flanges'],
})

export function installSupplierDemo(): void {
  EXT.demo.push(() => {
    if (db.suppliers.length === 0) db.suppliers.push(steel())
  })
  removeDemoEntries.extend(next => id => {
    next(id)
    const used = new Set([...db.receiving, ...db.sourceInsp].map(({ supplier }) => supplier))
    db.suppliers = db.suppliers.filter(one => one.id !== DEMO_SUPPLIER || used.has(one.name))
  })
}
