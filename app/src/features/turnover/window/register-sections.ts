// What the turnover book tells beside the welds: tests, coatings, nonconformances, punch list, instruments, filler metal,
// flange joints, receiving, inspections, certificates and signatures.

import { localTime, validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { byName, nameKey, plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { reportTable } from '../../../base/reports/window/report-page.ts'
import { withInchMark } from '../../../trade/measures.ts'
import { coatingReportPage } from '../../coatings/window/reports.ts'
import { certificatePage } from '../../completion/window/certificate-page.ts'
import { weldLots } from '../../filler-metal/common/filler-metal.ts'
import { type FlangeJointRecord, statusOf, torqueText } from '../../flange-joints/common/records.ts'
import { tighteningText } from '../../flange-joints/common/tightenings.ts'
import { earlierCalibrations } from '../../instruments/common/calibration.ts'
import type { EquipmentRecord } from '../../instruments/common/records.ts'
import { usesOf } from '../../instruments/window/uses.ts'
import { heatsOf } from '../../materials/common/weld-heats.ts'
import { ncrsAbout, placedWeld } from '../../ncrs/common/ncr-welds.ts'
import { signedLabel } from '../../quality/window/signatures.ts'
import { packReportHtml } from '../../test-packs/window/pack-report.ts'
import { packById } from '../../test-packs/window/packs.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { isPlaceIn, punchIn, type TurnoverScope } from '../common/scope.ts'
import { longTable, nameCell, onePage, type SectionPart, TO_SECTIONS } from './sections.ts'

/** A section whose every record is a part of its own, with the page that the record has anyway. */
const eachWithPage = <Item>(
  items: readonly Item[],
  noun: string,
  title: (item: Item) => string,
  page: (item: Item) => string,
): SectionPart[] =>
  items.map(item => ({ title: title(item), page: () => page(item), docs: [], holds: plural(items.length, noun) }))

/** "P. Quinn · 2026-09-22" */
const byOn = (name = '', day: Day = ''): Html =>
  html`${name}${name && day && ' · '}${day && html`<span class="short">${day}</span>`}`

/**
 * Caps the oven log in the consumables section, which has no other limit.
 */
const MOST_READINGS = 200

function installTests(): void {
  TO_SECTIONS.tests = {
    label: 'Pressure test packages',
    // Each pack in scope gets a part of its own. Assembly merges them into one part if the book
    // would have too many.
    parts: ({ packs }) => eachWithPage(packs, 'test pack', ({ number }) => `Pressure test ${number}`, packReportHtml),
  }
  TO_SECTIONS.coatings = {
    label: 'Coating inspection reports',
    // A coating report has just a location text to go by, so it belongs to the scope when that
    // text names one of the scope's drawings.
    parts: scope =>
      eachWithPage(
        byName(mine('coatings'), ({ ref }) => ref).filter(({ location }) => isPlaceIn(scope, location)),
        'report',
        ({ ref }) => `Coating report ${ref}`,
        coatingReportPage,
      ),
  }
}

/**
 * An NCR comes into a narrower book through one of its welds, or through a drawing or test pack
 * number that it names.
 */
function ncrsIn({ isWhole, welds, drawings, packs }: TurnoverScope) {
  // Returned unfiltered, so that the whole book also has the NCRs that name no weld and no place.
  if (isWhole) return mine('ncrs')
  const ids = new Set(welds.map(({ id }) => id))
  const places = [...drawings, ...packs.map(({ number }) => number)]
  // Gets all welds of the project, not just those in scope, and the test after it says which of
  // them count.
  return ncrsAbout(mine('ncrs'), pWelds())(({ id }) => ids.has(id), places)
}

function installFindings(): void {
  TO_SECTIONS.ncr = {
    label: 'NCR log',
    parts(scope) {
      // The rows are found at once because onePage takes them too; `body` is a function, so the
      // table is built when the page is asked for. Most sections below follow this pattern.
      const rows = byName(ncrsIn(scope), ({ ref }) => ref)
      return onePage(scope, {
        ...{ title: 'NCR log', heading: 'Nonconformance log', noun: 'NCR', rows },
        body: () =>
          reportTable(
            ['NCR', 'Date', 'Title', 'Weld', 'Disposition', 'Client approval', 'Status'],
            rows.map(ncr => [
              nameCell(ncr.ref),
              ...[ncr.date, ncr.title, placedWeld(ncr), ncr.disposition, ncr.clientApproval, ncr.status],
            ]),
          ),
      })
    },
  }
  TO_SECTIONS.punch = {
    label: 'Punch list',
    parts(scope) {
      // All test packs are passed, not those of the scope, so that an item of a deleted pack can
      // be told from one of a pack outside the scope. The former stays in the book with an empty
      // pack cell.
      const rows = punchIn(scope, mine('punch'), mine('testPacks'))
      return onePage(scope, {
        ...{ title: 'Punch list', heading: 'Punch list', noun: 'item', rows },
        body: () =>
          reportTable(
            ['No.', 'Cat.', 'Test pack', 'Description', 'Status', 'Closed'],
            rows.map(({ number, category, packId, description, status, closed }) => [
              ...[nameCell(number), category, packById(packId)?.number, description, status || 'Open', closed],
            ]),
          ),
      })
    },
  }
}

/** In this project. */
const daysOfUse = (item: EquipmentRecord): Day[] =>
  usesOf(item).flatMap(({ projectId, date }) => (projectId === proj().id && validDate(date) ? date : []))

/**
 * Instruments, filler lots and suppliers come from the database as a whole, not from the project,
 * so each section decides for itself what to narrow.
 */
function installSupplies(): void {
  TO_SECTIONS.calibration = {
    label: 'Equipment calibration list',
    parts(scope) {
      // Neither project nor scope narrows this list: each book has all instruments.
      const rows = byName(db.equipment, ({ number }) => number)
      return onePage(scope, {
        ...{ title: 'Equipment calibration list', heading: 'Equipment calibration', noun: 'instrument' },
        rows,
        body: () =>
          reportTable(
            ['ID', 'Type', 'Make / model', 'Serial', 'Calibrated', 'Due', 'Cert no.'],
            rows.flatMap(item => {
              // One row for the present calibration and one for each earlier one returned, with
              // the first four cells repeated: two earlier ones make three rows.
              const { number, type, make, model, serial, calDate, calDue, certNo } = item
              const about = [nameCell(number), type, [make, model].filter(Boolean).join(' '), serial]
              // Earlier calibrations are chosen by the days on which this project used the
              // instrument, so its use on other jobs adds no rows here.
              const earlier = earlierCalibrations(item, daysOfUse(item))
              return [
                [...about, calDate, calDue, certNo],
                ...earlier.map(({ date, due, certNo }) => [...about, date, due, certNo]),
              ]
            }),
          ),
      })
    },
  }
  TO_SECTIONS.consumables = {
    label: 'Consumables: filler lots, oven and issue logs',
    parts(scope) {
      // Lots are grouped by nameKey because welds and the lot register may spell them differently.
      // The same key has to be used in each lookup below.
      const used = Map.groupBy(scope.welds.flatMap(weldLots), nameKey)
      // The whole project lists unused lots too, with 0 in the Welds column; a narrower scope
      // keeps those that its welds name.
      const rows = byName(db.consumables, ({ lot }) => lot).filter(({ lot }) => scope.isWhole || used.has(nameKey(lot)))
      // The last ones in the order they are kept. They are the project's readings, whatever the
      // scope.
      const readings = mine('ovenLogs').slice(-MOST_READINGS)
      const oven = new Map(db.ovens.map(({ id, name }) => [id, name]))
      return onePage(scope, {
        ...{ title: 'Consumables', heading: 'Filler metal lots and traceability', noun: 'lot', rows },
        body: () =>
          html`${reportTable(
            ['Lot', 'AWS class', 'SFA', 'Size', 'Manufacturer', 'Cert no.', 'Welds'],
            rows.map(({ lot, cls, sfa, size, maker, certNo }) => [
              nameCell(lot),
              ...[cls, sfa, size, maker, certNo, used.get(nameKey(lot))?.length ?? 0],
            ]),
          )}<h2>Rod oven log</h2>${reportTable(
            ['Oven', 'Date', 'Time', '°F', 'By'],
            readings.map(({ ovenId, date, time, tempF, by }) => [oven.get(ovenId), date, time, tempF, by]),
          )}`,
        docs: rows.map(({ lot, cls, certDoc }) => ({ title: `Filler certificate ${lot} (${cls})`, stored: certDoc })),
      })
    },
  }
  TO_SECTIONS.joints = {
    label: 'Flange joint register',
    parts: scope =>
      onePage(scope, {
        ...{ title: 'Flange joint register', heading: 'Flange joint register', noun: 'joint', rows: scope.joints },
        // Awaited, unlike the other tables, because longTable gives a promise. The joints
        // themselves were already picked by the scope.
        body: async () =>
          html`<div class="dense">${await longTable(JOINTS, scope.joints, jointRow, { width: 540, letters: 7.5, edges: 7 })}</div>`,
      }),
  }
  TO_SECTIONS.receiving = {
    label: 'Receiving inspections and approved suppliers',
    parts(scope) {
      const heats = new Set(scope.heats)
      // A receipt's heats are read by the same function as those of a weld, by passing them as
      // heat1. One heat in common with the scope is enough, and the row then shows all its heats.
      const rows = byName(mine('receiving'), ({ ref }) => ref).filter(
        record => scope.isWhole || heatsOf({ heat1: record.heats }).some(heat => heats.has(heat)),
      )
      // Suppliers follow from the receipts listed, by exact name. One whose name is written
      // differently on the receipt is not in the table.
      const names = new Set(rows.map(({ supplier }) => supplier))
      const suppliers = db.suppliers.filter(({ name }) => names.has(name))
      return onePage(scope, {
        title: 'Receiving inspections and suppliers',
        ...{ heading: 'Receiving inspections', noun: 'receipt', rows },
        // The suppliers' heading and table are left out together when none matches.
        body: () =>
          html`${reportTable(
            ['Receipt', 'Date', 'Supplier', 'PO', 'Items', 'Heats', 'Result', 'Inspector'],
            rows.map(({ ref, date, supplier, po, items, heats, result, inspector }) => [
              ...[nameCell(ref), date, supplier, po, items, heats, result, inspector],
            ]),
          )}${
            suppliers.length > 0 &&
            html`<h2>Suppliers</h2>${reportTable(
              ['Supplier', 'Scope', 'Status', 'Approved'],
              suppliers.map(({ name, scopes, status, approved }) => [name, scopes.join(', '), status, approved]),
            )}`
          }`,
      })
    },
  }
}

/**
 * In the order of the cells in jointRow; a column added here needs its cell at the same place
 * there.
 */
const JOINTS = [
  ...['Tag', 'Drawing', 'Size / class', 'Bolting', 'Gasket', 'Torque', 'Tool', 'Tightened', 'Verified', 'Status'],
]

/**
 * Size and bolting join several fields into one cell, and the filter drops empty ones so that no
 * stray spaces remain. Earlier tightenings stand below the present one in the same cell.
 */
const jointRow = (joint: FlangeJointRecord) => [
  nameCell(joint.tag),
  joint.drawing,
  [withInchMark(joint.size), joint.rating].filter(Boolean).join(' '),
  [joint.boltQty, withInchMark(joint.boltDia), joint.boltSpec].filter(Boolean).join(' '),
  joint.gasket,
  torqueText(joint),
  joint.tool,
  html`${byOn(joint.assembler, joint.date)}${joint.earlierTightenings?.map(
    earlier => html`<div>before: ${tighteningText(earlier)}</div>`,
  )}`,
  byOn(joint.verifiedBy, joint.verifiedDate),
  statusOf(joint),
]

function installSignOffs(): void {
  TO_SECTIONS.requests = {
    label: 'Inspection requests',
    parts(scope) {
      // Requests that are still open are left out. The scope does not narrow this list, so a book
      // for one pack has those of the whole project.
      const rows = byName(mine('requests'), ({ ref }) => ref).filter(
        ({ status }) => status === 'Done' || status === 'Waived',
      )
      return onePage(scope, {
        ...{ title: 'Inspection requests', heading: 'Inspection requests', noun: 'request', rows },
        body: () =>
          reportTable(
            ['Request', 'Date', 'Activity', 'Point', 'Location', 'Attended', 'Result'],
            rows.map(({ ref, date, activity, point, location, attendee, result }) => [
              ...[nameCell(ref), date, activity, point, location, attendee, result],
            ]),
          ),
      })
    },
  }
  TO_SECTIONS.mc = {
    label: 'Mechanical completion and handover certificates',
    parts({ systems }) {
      // A system needs at least one of the two, mc or ho, and has to be in the scope by its exact
      // name.
      const certified = mine('systemsMc').filter(({ system, mc, ho }) => (mc || ho) && systems.includes(system))
      return eachWithPage(certified, 'certificate', ({ system }) => `Certificates — ${system}`, certificatePage)
    },
  }
  TO_SECTIONS.signatures = {
    label: 'Electronic signature register',
    parts(scope) {
      // Signatures of all projects are kept together, so they are narrowed to the open one here,
      // but not to the scope.
      const rows = db.signatures
        .filter(({ projectId }) => projectId === proj().id)
        .toSorted((a, b) => plainOrder(a.at, b.at))
      // The order comes from the recorded time; localTime is applied later, for print alone.
      return onePage(scope, {
        title: 'Electronic signature register',
        ...{ heading: 'Electronic signature register', noun: 'signature', rows },
        body: () =>
          reportTable(
            ['Date and time', 'Signed by', 'Role', 'Meaning', 'Record', 'Signature ID'],
            rows.map(({ at, name, role, meaning, recType, recId, id }) => [
              ...[localTime(at), name, role, meaning, signedLabel(recType, recId), id],
            ]),
          ),
      })
    },
  }
}

/**
 * These calls just enter the sections in TO_SECTIONS. Records are read when `parts` is called, so
 * a book has the project and scope of that moment.
 */
export function installRegisterSections(): void {
  installTests()
  installFindings()
  installSupplies()
  installSignOffs()
}
