// A large project for benchmarks: a boiler house with as many welds as asked, 200 welders and
// 200 WPSs. Most of it is in order; about one weld in fifteen has a problem that the checks find.
// The same call gives the same data.

import { addMonths } from '../app/src/base/kernel/common/days.ts'
import type { Database, Project } from '../app/src/base/kernel/common/records.ts'
import { autoSelect } from '../app/src/features/welding/common/nde-selection.ts'
import type { WelderRecord, WeldRecord, WpsRecord } from '../app/src/features/welding/common/records.ts'
import { seededRandom } from '../app/src/features/welding/common/seeded-random.ts'

/**
 * The even length matters: each class meets drawings of one parity, and thus one material. A1, B1,
 * C1 and F1 fall on P-No 1, the others on P-No 8; an odd length would mix them.
 */
const LINE_CLASSES = ['A1', 'A2', 'B1', 'B2', 'C1', 'D1', 'F1', 'S1']
const SYSTEMS = ['Main Steam', 'Feedwater', 'Condensate', 'Lube Oil', 'Fuel Gas', 'Service Air', 'Cooling Water']
// biome-ignore format: size and wall
const PIPES = [['1', '0.179'], ['2', '0.218'], ['3', '0.216'], ['4', '0.237'], ['6', '0.280'], ['8', '0.322'], ['12', '0.375']] as const
const MATERIALS = { 1: 'A106 Gr B', 8: 'A312 TP304L' } as const
const START = '2025-03-01'
/** 20,000 welds make 555 test packs. */
const DRAWINGS_OF_PACK = 3

export function generatedProject(welds: number): Database {
  // The number of welds is the seed, so a smaller project is not the beginning of a larger one.
  // The whole project shares this one generator: adding, removing or moving a draw changes the
  // values after it.
  const random = seededRandom(welds)
  const below = (limit: number) => Math.floor(random() * limit)
  const pick = <T>(list: readonly T[]): T => list[below(list.length)]!
  const happens = (percent: number) => random() * 100 < percent

  const project: Project = {
    id: 'generated',
    name: `Boiler house, ${welds} welds`,
    client: 'Sample Power Co.',
    site: 'Unit 3',
    created: START,
    settings: {
      defaultPct: 5,
      defaultMethod: 'RT',
      continuityMonths: 6,
      repairAlertPct: 5,
      lineClasses: LINE_CLASSES.map(lineClass => ({
        lineClass,
        service: 'Normal',
        method: 'RT',
        pct: lineClass === 'F1' ? 100 : 5,
        description: 'Found in weld log — set NDE % from the client spec',
      })),
      jointRules: [
        { jointType: 'SW', lineClass: '', action: 'method', method: 'PT', pct: '', reason: 'Client specification 6.4' },
        { jointType: 'ATT', lineClass: '', action: 'exclude', method: '', pct: '', reason: 'Client specification 6.6' },
      ],
      heatRules: [
        { label: 'P-No 1 over 3/4"', pNos: '1', thkOver: '0.75', pwht: true },
        { label: 'Stainless', pNos: '8', pmi: true, pmiPct: '10' },
      ],
    },
  }

  // Even indexes are for P-No 1, odd ones for P-No 8, and usualWps counts on this: drawing 5 with
  // an SW joint takes 5 * 12 + 2 + 1 = 63, which is WPS-064 for P-No 8.
  const wps: WpsRecord[] = Array.from({ length: 200 }, (_, index) => ({
    id: `wps${index}`,
    number: `WPS-${String(index + 1).padStart(3, '0')}`,
    revision: '1',
    process: ['GTAW', 'SMAW', 'GTAW/SMAW'][index % 3]!,
    pNos: index % 2 ? '8' : '1',
    thkMin: '0.0625',
    thkMax: '0.75',
    diaQual: 'All',
    positions: 'All',
    basis: 'PQR',
    pqr: `PQR-${index + 1}`,
  }))

  // Stamps run from D101 to D300. Every 50th welder is qualified only to 0.3 and every 40th only
  // for large diameters. Qualification dates lie one to five months before the start, within the
  // six continuity months.
  const welders: WelderRecord[] = Array.from({ length: 200 }, (_, index) => ({
    id: `welder${index}`,
    stamp: `D${101 + index}`,
    name: `Welder ${101 + index}`,
    company: 'Sample Mechanical',
    quals: ['GTAW', 'SMAW'].map(process => ({
      process,
      wpqNo: `WPQ-${101 + index}-${process}`,
      maxThk: index % 50 ? '0.75' : '0.3',
      diaQual: index % 40 ? '1.0 min' : '2-7/8 in. OD and over',
      positions: '6G',
      qualDate: addMonths(START, -1 - (index % 5)),
    })),
  }))

  const weldRecord = (index: number): WeldRecord => {
    // Index 25 gives drawing 2, hence ISO-0003 and spool SP-3-2. The call of registers divides by
    // the same twelve, and the two must agree.
    const drawing = Math.floor(index / 12)
    const [size, thk] = pick(PIPES)
    const pNo = drawing % 2 ? '8' : '1'
    // The second draw happens only when the first fails, so about 10 % are SW, 1.8 % ATT and 88.2
    // % BW.
    const jointType = happens(10) ? 'SW' : happens(2) ? 'ATT' : 'BW'
    // A line class has its WPSs, one for each kind of joint, and a drawing its crew.
    const usualWps = wps[((drawing % 16) * 12 + (jointType === 'BW' ? 0 : 2) + (drawing % 2)) % wps.length]!.number
    // Crews wrap around the end of the list: drawing 66 gets indexes 198, 199 and 0, that is D299,
    // D300 and D101.
    const crew = [0, 1, 2].map(member => welders[(drawing * 3 + member) % welders.length]!.stamp)
    // Stops at 28, a day that every month has.
    const day = String(1 + below(28)).padStart(2, '0')
    // Welding goes on for fifteen months in the order of the indexes: weld 600 of 1200 gives
    // floor(7.5) = 7 months, so its date begins with 2025-10.
    const welded = addMonths(START, Math.floor((index / welds) * 15)).slice(0, 8) + day
    // The rare draws plant the problems, such as a weld number that repeats the one before it, a
    // thickness of 0.875 above the WPSs' 0.75, or a stamp that no welder has. The material follows
    // the drawing's pNo even where the weld says 5A.
    const fromSheet: WeldRecord = {
      id: `weld${index}`,
      projectId: project.id,
      weldNo: `W-${String(happens(0.3) ? index : index + 1).padStart(5, '0')}`,
      drawing: `ISO-${String(drawing + 1).padStart(4, '0')}`,
      sheet: '1 of 2',
      system: SYSTEMS[drawing % SYSTEMS.length]!,
      spool: `SP-${drawing + 1}-${(index % 12) + 1}`,
      lineClass: LINE_CLASSES[drawing % LINE_CLASSES.length]!,
      size,
      thk: happens(0.5) ? '0.875' : thk,
      pNo: happens(0.5) ? '5A' : pNo,
      material: MATERIALS[pNo],
      heat1: `H${10_000 + below(900)}`,
      heat2: `F${20_000 + below(900)}`,
      jointType,
      wps: happens(0.5) ? 'WPS-999' : usualWps,
      welders: happens(0.3) ? 'D999' : happens(20) ? `${crew[0]}, ${crew[1]}` : pick(crew),
      weldDate: happens(4) ? '' : welded,
      visual: happens(0.5) ? 'Reject' : 'Accept',
      isoRev: happens(1) ? '0' : '1',
      // A drawing's crew draws its filler metal together.
      fillerLots: happens(2) ? '' : `L-${101 + (drawing % 60)}, W-${101 + (drawing % 60)}`,
    }
    // Half of the drawings came with the client's weld log; the drawer stores every field, filled or not.
    if (drawing % 2) return fromSheet
    // Drawn once, because the flag and its note must agree.
    const hold = happens(1)
    // These dates come from welded, so they are set even where weldDate was left empty.
    return {
      ...fromSheet,
      od: '',
      fitUp: 'Accept',
      fitUpDate: welded,
      fitUpReason: '',
      visualDate: welded,
      visualReason: '',
      hold,
      notes: hold ? 'HOLD — awaiting revised iso' : '',
      ndeExcluded: false,
      ndeExcludeReason: '',
      ndeSelected: false,
      ndeMethod: 'RT',
      ndeTier: 0,
      ndeResult: '',
      ndeReport: '',
      ndeDate: '',
      exams: happens(6) ? [{ method: 'PT', result: 'Accept', report: `PT-${index}`, date: welded }] : [],
    }
  }

  // The window adds the lists that are missing.
  const database = {
    version: 1,
    projects: [project],
    currentProjectId: project.id,
    welders,
    wps,
    welds: Array.from({ length: welds }, (_, index) => weldRecord(index)),
    continuity: [],
    ...registers(project.id, Math.ceil(welds / 12)),
  } as unknown as Database

  // Holds the same objects as the list, so changing a weld found here changes the database.
  const byId = new Map(database.welds.map(weld => [weld.id, weld]))
  for (const { weldId, ...selection } of autoSelect(database, project.id, random)) {
    const weld = byId.get(weldId)!
    Object.assign(weld, selection, { ndeSelected: true })
    if (happens(10)) continue
    // The second draw divides the remaining 3 % into about 1.5 % repaired and 1.5 % rejected.
    weld.ndeResult = happens(97) ? 'Accept' : happens(50) ? 'Repaired - Accept' : 'Reject'
    const report = `RT-${1000 + below(9000)}`
    Object.assign(weld, {
      ndeReport: report,
      ndeDate: weld.weldDate,
      ndeTech: 'A. Examiner',
      ndeDocName: `${report}.pdf`,
    })
  }
  return database
}

/** What belongs to the welds: their drawings, filler metal and deliveries, test packs, and what is open on them. */
function registers(projectId: string, drawings: number): Partial<Database> {
  // Rounds down, so up to two drawings are in no pack: 20,000 welds make 1667 drawings, of which
  // 555 packs hold 1665.
  const packs = Math.floor(drawings / DRAWINGS_OF_PACK)
  // An id is the list's length and the position, from which punch and joints rebuild a pack's id:
  // 555-7 is the eighth of 555 packs. It is unique within its own list only.
  const list = <Item>(count: number, item: (at: number) => object) =>
    Array.from({ length: count }, (_, at) => ({ id: `${count}-${at}`, projectId, ...item(at) })) as Item[]
  // Several counts fit together: 120 lots are L-101 to L-160 and W-101 to W-160, just those that
  // welds name; 300 receipts of three heats cover every heat1; 51 gauges include the PG-50 of each
  // pack. Without packs, punch and joints are empty, so nothing is divided by zero.
  return {
    drawings: list(drawings, at => ({
      number: drawingNo(at),
      type: 'Isometric',
      rev: '1',
      status: 'IFC',
      title: SYSTEMS[at % SYSTEMS.length],
      history: [],
      doc: '',
    })),
    consumables: list(120, at => ({
      lot: `${at % 2 ? 'L' : 'W'}-${101 + Math.floor(at / 2)}`,
      cls: at % 2 ? 'E7018' : 'ER70S-2',
      received: START,
      certNo: `C-${at}`,
    })),
    rodIssues: list(5000, at => ({
      stamp: `D${101 + (at % 200)}`,
      lot: `L-${101 + (at % 60)}`,
      date: START,
      time: '07:00',
      retDate: START,
      retTime: '10:30',
      disposition: 'Back to oven',
    })),
    receiving: list(300, at => ({
      ref: `RI-${at + 1}`,
      date: START,
      supplier: 'Sample Steel',
      items: 'Pipe',
      heats: [0, 1, 2].map(heat => `H${10_000 + 3 * at + heat}`).join(', '),
      result: 'Accepted',
    })),
    testPacks: list(packs, at => ({
      number: `TP-${at + 1}`,
      system: SYSTEMS[at % SYSTEMS.length],
      drawings: Array.from({ length: DRAWINGS_OF_PACK }, (_, one) => drawingNo(at * DRAWINGS_OF_PACK + one)).join(', '),
      code: 'B31.3',
      type: 'Hydrostatic',
      design: '285',
      gauges: `PG-${at % 50}, PG-50`,
      // Half of them are tested, and on record without their release.
      ...(at % 2
        ? { status: 'Accepted', result: 'Pass', testDate: START, testPressure: '430' }
        : { status: 'Planned' }),
    })),
    punch: list(packs * 6, at => ({
      number: `PL-${at + 1}`,
      category: 'ABC'[at % 3],
      packId: `${packs}-${at % packs}`,
      description: 'Support missing',
      raised: START,
      status: at % 4 ? 'Closed' : 'Open',
    })),
    joints: list(packs * 4, at => ({
      tag: `FJ-${at + 1}`,
      packId: `${packs}-${at % packs}`,
      ...{ boltDia: '3/4', stressKsi: '50', k: '0.17', status: at % 5 ? 'Verified' : 'Assembled' },
    })),
    ncrs: list(300, at => ({
      ref: `NCR-${at + 1}`,
      title: 'Undercut',
      weldNo: at % 3 ? `W-${String(at * 50 + 1).padStart(5, '0')}` : '',
      location: drawingNo(at * 5),
      status: at % 2 ? 'Closed' : 'Open',
    })),
    equipment: Array.from({ length: 51 }, (_, at) => ({
      ...{ id: `gauge${at}`, number: `PG-${at}`, type: 'Pressure gauge', calDue: addMonths(START, 1200) },
    })) as unknown as Database['equipment'],
  }
}

/**
 * Takes a position from 0. weldRecord builds its drawing numbers in the same form; both must
 * change together, or the registers no longer match the welds.
 */
const drawingNo = (at: number): string => `ISO-${String(at + 1).padStart(4, '0')}`
