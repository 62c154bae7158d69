// Whom the company may buy from, and how their deliveries turned out.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import { listed, nameKey } from '../../../base/kernel/common/text.ts'
import type { NcrRecord } from '../../ncrs/common/ncrs.ts'
import type { MaterialRecord } from '../../welding/common/records.ts'
import type { ReceivingRecord, SupplierRecord } from './records.ts'

interface SupplierScore {
  receipts: number
  /** Percent accepted without a remark; none without receipts. */
  rate?: number
  ncrs: number
}

/** Over all projects; a supplier is meant by its exact name. */
export function supplierScores(
  receiving: readonly Pick<ReceivingRecord, 'supplier' | 'result'>[],
  ncrs: readonly Pick<NcrRecord, 'supplier'>[],
): (supplier: Pick<SupplierRecord, 'name'>) => SupplierScore {
  const receipts = Map.groupBy(receiving, ({ supplier }) => supplier)
  const raised = Map.groupBy(ncrs, ({ supplier }) => supplier)
  return ({ name }) => {
    const own = receipts.get(name) ?? []
    const accepted = own.filter(({ result }) => result === 'Accepted').length
    return {
      receipts: own.length,
      rate: own.length > 0 ? Math.round((100 * accepted) / own.length) : undefined,
      ncrs: raised.get(name)?.length ?? 0,
    }
  }
}

const isPast = (day: Day, today: Day): boolean => validDate(day) && day < today

export const isReviewDue = ({ reviewDue }: SupplierRecord, today: Day): boolean => isPast(reviewDue, today)

export const isIsoExpired = ({ isoExpires }: SupplierRecord, today: Day): boolean => isPast(isoExpires, today)

const isBarred = (status: string | undefined): boolean => status === 'Not approved' || status === 'Suspended'

/** Remembers since when nothing may come from there. */
export const statusFrom = (before: Partial<SupplierRecord>, status: string, day: Day): Partial<SupplierRecord> => ({
  status,
  barredSince: !isBarred(status) ? '' : isBarred(before.status) ? before.barredSince : day,
})

/** Why nothing should have come from there on that day: "Demo Steel is suspended". */
export function supplierProblem(name: string, suppliers: readonly SupplierRecord[], day: Day): string | undefined {
  if (!name) return undefined
  const supplier = suppliers.find(one => one.name === name)
  if (!supplier) return `${name} is not on the approved supplier list`
  const { status, barredSince = '' } = supplier
  return isBarred(status) && !isPast(day, barredSince) ? `${name} is ${status.toLowerCase()}` : undefined
}

export function supplierFlags(
  suppliers: readonly SupplierRecord[],
  receiving: readonly ReceivingRecord[],
  today: Day,
): QcFlag[] {
  const about = { category: 'Suppliers', view: 'suppliers' }
  const ofSuppliers = suppliers.flatMap((supplier): QcFlag[] => {
    const { name, reviewDue, status, isoExpires } = supplier
    const review: QcFlag = {
      ...about,
      severity: 'info',
      message: `Supplier ${name}: approval review was due ${reviewDue}`,
      group: 'sup-review',
      groupMsg: '{n} supplier approval review(s) overdue',
    }
    const iso: QcFlag = {
      ...about,
      severity: 'medium',
      message: `Supplier ${name}: ISO 9001 certificate expired ${isoExpires}`,
    }
    return [
      ...(isReviewDue(supplier, today) ? [review] : []),
      ...(status === 'Approved' && isIsoExpired(supplier, today) ? [iso] : []),
    ]
  })
  // Whoever keeps no list has approved nobody, and needs no finding for it.
  const ofReceipts = (suppliers.length > 0 ? receiving : []).flatMap(({ ref, supplier, date }): QcFlag[] => {
    const problem = supplierProblem(supplier, suppliers, date)
    return problem ? [{ ...about, severity: 'high', message: `Receiving ${ref}: ${problem}` }] : []
  })
  return [...ofSuppliers, ...ofReceipts]
}

/** "h-1; H-1" and a line with "h-2" are the heats H-1 and H-2. */
export const heatList = (heats: string | undefined): string[] => [...new Set(listed(heats).map(nameKey))]

/** The heats of a delivery that the project's register lacks. A rejected one brings none in. */
export function newHeats(
  receipt: ReceivingRecord,
  known: readonly MaterialRecord[],
  today: Day,
): Omit<MaterialRecord, 'id'>[] {
  if (receipt.result === 'Rejected') return []
  const present = new Set(known.map(({ heat }) => nameKey(heat)))
  const { id, projectId, spec, form, supplier, po } = receipt
  return heatList(receipt.heats)
    .filter(heat => !present.has(heat))
    .map(heat => ({
      projectId,
      heat,
      spec,
      form: form as MaterialRecord['form'],
      manufacturer: supplier,
      poNo: po,
      added: today,
      receivingId: id,
    }))
}
