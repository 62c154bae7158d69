// The columns that an import looks for: what each feeds, and the headings under which logs have it.
import type { ImportField } from './import-columns.ts'

/**
 * The list is cut at a comma followed by one blank, so a list put together from pieces needs ", "
 * at each seam, and no synonym can contain that pair. Order counts: within a pass, `guessColumns`
 * takes the first synonym that finds a free heading. Blanks and punctuation other than "#" make no
 * difference to equal headings, as `norm` drops them: "od (in)" and "od in" both become "odin". An
 * empty list would give one empty synonym, which equals a heading without Latin letters, digits or
 * "#".
 */
const field = (key: string, label: string, synonyms: string): ImportField => ({
  key,
  label,
  synonyms: synonyms.split(', '),
})

/** "114,3 x 6,3": beside a column of sizes it tells the wall. */
const SIZE_AND_WALL = 'dimension, dimensions, da x s, d x s, d x t, dia x s, dia x t, od x wt, od x thk'

/**
 * This text is both the name of the method and part of the keys made from it below: "x_PT/MT",
 * "x_PT/MT_report" and "x_PT/MT_date". Another spelling here therefore renames three fields. A
 * heading "PT/MT" becomes "ptmt" in `norm`, which equals neither "pt" nor "mt", so it needs an
 * entry of its own.
 */
export const PT_OR_MT = 'PT/MT'

/** Examinations beside that of the lot, with the names that they have in headings. */
export const EXTRA_NDE: readonly (readonly [method: string, names: string])[] = [
  ['RT', 'rt, radiography, x-ray'],
  ['PT', 'pt, lpi, dpi, penetrant, dpt, lpt, lp'],
  ['MT', 'mt, mpi, magnetic particle'],
  // One column for whichever of the two was made.
  [PT_OR_MT, 'pt/mt, mt/pt, dpt/mpt, mpt/dpt, lpt/mpt, mpt/lpt, dpi/mpi, mpi/dpi, lpi/mpi, mpi/lpi'],
  ['UT', 'ut, utt, aut, ultrasonic'],
  ['PAUT', 'paut, phased array'],
  ['PMI', 'pmi'],
  ['HT', 'hardness, ht, bhn, hb, hv10, avg hardness, hardness avg, avg bhn, bhn avg'],
  ['PWHT', 'pwht, heat treatment, stress relief'],
]

/**
 * Makes three fields of each method: result, report and date. `named` puts each ending behind each
 * name and joins them again with ", ", because `field` splits there. For PMI the result gets "pmi,
 * pmi result, pmi status" and the date "pmi date"; only the result has the bare name. The blank
 * that begins an ending keeps the words apart for the pass that looks for a synonym inside a
 * longer heading: "pmiresult" would be one word there and would not be found in "PMI result shop".
 */
const extraNde = EXTRA_NDE.flatMap(([method, all]) => {
  const names = all.split(', ')
  const named = (...ends: string[]) => names.flatMap(name => ends.map(end => `${name}${end}`)).join(', ')
  return [
    field(`x_${method}`, `${method} result (additional NDE)`, named('', ' result', ' status')),
    field(`x_${method}_report`, `${method} report no.`, named(' report', ' report no', ' rpt', ' chart', ' no')),
    field(`x_${method}_date`, `${method} date`, named(' date')),
  ]
})

/**
 * Within each pass `guessColumns` goes through this list from the top and strikes out a heading
 * once it is given away, so the order decides who gets a shared synonym. Of "Size" and
 * "Dimension", `size` takes the first and `thk` the second; "Dimension" alone goes to `size`.
 * `drawing` must stand before `isoRev`, whose synonyms also speak of drawings: the first such
 * field is the one that a line number stands in for. The synonyms "iso rev" and "root welder" and
 * the keys `heat1` and `heat2` are looked up literally in import-columns.ts, so they cannot be
 * renamed here alone.
 */
export const WELD_LOG: readonly ImportField[] = [
  field(
    'weldNo',
    'Weld no.',
    'weld no, weld number, weld #, weld nr, weld, weld id, weld ref, joint no, joint number, joint #, joint id, joint, jt no, jt #, jt, jnt no, jnt #, jnt, j/n, w/n, fw no, field weld no',
  ),
  field(
    'drawing',
    'Drawing / iso',
    'drawing, drawing no, iso, iso no, isometric, dwg, dwg no, iso number, drawing number, line / iso, iso / line, alignment sheet, plan, line no',
  ),
  field('sheet', 'Sheet', 'sheet, page, sht, sheet no, sht no, sh, sh no'),
  field(
    'isoRev',
    'Drawing revision',
    'iso rev, dwg rev, drawing rev, drawing revision, iso revision, rev, revision, rev no',
  ),
  field('system', 'System', 'system, system name'),
  field(
    'spool',
    'Spool',
    'spool, spool no, spool number, spl, spl no, piece mark, assembly mark, shipping mark, ship mark, member mark, pipe piece, pipe piece no',
  ),
  field('x_place', 'Shop / field', 'shop/field, field/shop, s/f, f/s, shop or field, shop field weld, sw/fw, fw/sw'),
  field(
    'lineClass',
    'Line class',
    'line class, class, piping class, piping material class, material class, mat class, pipe spec, spec',
  ),
  field(
    'size',
    'Size (NPS)',
    `size, nps, dia, diameter, pipe size, nominal size, dn, nb, nd, nd1, bore, nominal bore, dia inch, inch, dim, ${SIZE_AND_WALL}`,
  ),
  field('od', 'Outside diameter (OD)', 'od, o.d., outside diameter, od (in), od in, od (mm), od mm, pipe od, tube od'),
  field(
    'thk',
    'Thickness (in)',
    'thk, thickness, wall, wt, mwt, min wall, minimum wall, wall thickness, wall thk, sch, sched, schedule, sch/thk, thk/sch, ' +
      SIZE_AND_WALL,
  ),
  field('pNo', 'Material P-No', 'p-no, p no, pno, p number'),
  field(
    'material',
    'Material',
    'material, mat, matl, material spec, mat spec, matl spec, material grade, grade, moc, base metal',
  ),
  field(
    'x_material2',
    'Material of the other side',
    'material 2, material b, material no 2, mat 2, matl 2, 2nd material',
  ),
  field(
    'heat1',
    'Heat no. 1 (pipe)',
    'heat 1, heat no 1, heat #1, heat1, heat no. 1, pipe heat, heat pipe, heat (pipe), pipe heat no, heat no pipe, heat a, heat, heat no, heat number, ht no, charge',
  ),
  field(
    'heat2',
    'Heat no. 2 (fitting)',
    'heat 2, heat no 2, heat #2, heat2, heat no. 2, fitting heat, heat fitting, heat (fitting), fitting heat no, heat no fitting, heat b, heat no b, component heat',
  ),
  field(
    'jointType',
    'Joint type',
    'joint type, weld type, type, type of joint, type of weld, joint classification, joint category',
  ),
  field(
    'wps',
    'WPS',
    'wps, wps no, wps #, wps number, wps used, wps ref, procedure, procedure no, weld proc, weld procedure, welding procedure, weld spec, welding spec',
  ),
  field(
    'welders',
    'Welder stamp(s)',
    'welder, welders, stamp, stamps, stamp(s), welder id, welder ids, welder id(s), welder stamp, welder root, root welder, stencil, welded by, operator, welding operator',
  ),
  field(
    'fillerLots',
    'Filler lot(s)',
    'filler lot, filler lots, filler lot no, filler heat, filler heat no, filler metal lot, filler metal heat, filler metal heat no, filler batch, filler batch no, electrode lot, electrode batch, consumable lot, consumable batch, rod lot, wire heat',
  ),
  field(
    'weldDate',
    'Weld date',
    'weld date, date welded, welded, date of welding, weld complete, completed, date completed, date compl, date, data',
  ),
  field('fitUp', 'Fit-up', 'fit-up, fit up, fitup, f/u, f/up, fit-up result, fit up result, fit-up inspection'),
  field(
    'fitUpDate',
    'Fit-up date',
    'fit-up date, fit up date, fitup date, f/u date, f/up date, date fit-up, date fit up',
  ),
  field(
    'visual',
    'Visual',
    'visual, vt, visual result, vt result, vt status, vi status, v.i. status, visual inspection, appearance, appearance quality, appearance inspection',
  ),
  field('visualDate', 'Visual date', 'visual date, vt date, date visual, date vt, date of vt'),
  field('visualReason', 'Visual reject reason', 'visual reject reason, visual reason'),
  field('ndeMethod', 'NDE method', 'nde method, nde, method'),
  field(
    'ndeResult',
    'NDE result',
    'nde result, result, rt/ut, ut/rt, rt/pt, rt/mt, ut/mt, mt/ut, rt/ut result, rt/pt result, rt/mt result, ut/mt result, mt/ut result, rt result, ut result, aut result, nde status, ndt status, final result, exam result, examination result, inspection result, interpretation, film interpretation',
  ),
  field(
    'ndeReport',
    'NDE report',
    'nde report, nde rpt, ndt report, report, report no, rt no, ut no, rt report, rt report no, rt rpt, rt film, film no, ut report, ut rpt, aut report, aut no, nde report no, x-ray report no, x-ray no, shot no, radiography report, radiographic report',
  ),
  field('ndeDate', 'NDE date', 'nde date, date of nde'),
  field('ndeSelected', 'Selected for NDE', 'nde selected, selected for nde'),
  field('ndeTier', 'Selection', 'selection, nde selection'),
  ...extraNde,
  field('x_exams', 'Additional NDE', 'additional nde'),
  field('station', 'Station', 'station, sta, chainage, kp, kp no, kp loc, loc kp, kp km, station no, pipeline station'),
  field('hold', 'On HOLD', 'hold, on hold'),
  field('notes', 'Notes', 'notes, note, remarks, comments, observations'),
  field(
    'ndeExcluded',
    'Excluded from NDE',
    'nde excluded, excluded from nde, no nde, nde exempt, exempt, excluded, nde not required',
  ),
  field(
    'ndeExcludeReason',
    'Exclusion reason',
    'exclusion reason, exempt reason, nde exclusion reason, reason excluded',
  ),
]

/**
 * A single column "Thickness range" goes to `thkMin`, a plain "Thickness" to `thkMax`; the other
 * limit then stays without a heading. Where a heading only contains a synonym, "min" counts
 * against a field none of whose synonyms has that word, and so does "max". A synonym with "min"
 * under `thkMax` would lift that guard. `revision` has no "iso rev" on purpose of matching: with
 * it, a "Rev" directly right of "WPS" would be refused, as it is in the weld log, while here it is
 * the revision wanted.
 */
export const WPS_REGISTER: readonly ImportField[] = [
  field('number', 'WPS no.', 'wps, wps no, wps number, wps #, wps ref, procedure, procedure no, wps id'),
  field('revision', 'Revision', 'rev, revision, rev no'),
  field('process', 'Process', 'process, processes, welding process, process(es)'),
  field(
    'pNos',
    'P-Nos',
    'p-no, p no, pno, p-nos, p number, p numbers, p no gr no, p no group, p no group no, p no to p no, base metal, base metals, base material, parent metal, parent material, material group, materials, material',
  ),
  field(
    'thkMin',
    'Min thickness',
    'thickness min, min thickness, t min, thk min, min thk, min, thickness from, thickness range, thk range, base metal thickness range',
  ),
  field(
    'thkMax',
    'Max thickness',
    'thickness max, max thickness, t max, thk max, max thk, max, thickness to, thickness, thk',
  ),
  field(
    'diaQual',
    'Diameter qualified',
    'diameter, diameter qualified, diameter range, pipe diameter, pipe dia, dia, dia range, od range, od qualified, od, diameter limits',
  ),
  field('fNo', 'F-No', 'f-no, f no, fno, f number'),
  field('positions', 'Positions', 'positions, position, positions qualified'),
  field('pqr', 'Supporting PQR', 'pqr, pqr no, supporting pqr, pqrs, pqr number'),
  field('fillers', 'Filler', 'filler, fillers, filler metal, filler metals, aws class, filler class, electrode'),
  field('preheat', 'Min preheat (°F)', 'preheat, min preheat, minimum preheat, preheat min, preheat temp'),
  field('pwht', 'PWHT', 'pwht, post weld heat treatment, heat treatment'),
]

/**
 * Equal headings are shared out over the whole list before contained ones, so `qualDate` may have
 * a bare "date" and still leave "Last weld date" to `contDate` further down. A lone "Welder" is
 * read as the name, "Welder ID" as the stamp. The keys `wpqNo` and `positions` matter beyond this
 * list: if `wpqNo` is among the fields and `positions` found nothing, a column such as "Test
 * position" stands in for it. The words "cert" and "certificate" under `wpqNo` let longer headings
 * with them match there, while fields without such a synonym refuse them in that pass.
 */
export const WPQ_LOG: readonly ImportField[] = [
  field(
    'stamp',
    'Welder stamp',
    'stamp, welder stamp, welder id, id, id no, stamp no, stencil, symbol, welder no, identification no',
  ),
  field(
    'name',
    'Welder name',
    'name, welder name, welder, name surname, name and surname, surname, last name, last first, last first mi, nom',
  ),
  field(
    'company',
    'Company',
    'company, employer, contractor, subcontractor, agency, manpower agency, manpower supplier',
  ),
  field(
    'wpqNo',
    'WPQ no.',
    'wpq, wpq no, wpq number, wqt no, wqt, qualification no, cert no, certificate, wqt report no, wpq report no, test report no, pq card, wpq card, qualification card, card no',
  ),
  field('process', 'Process', 'process, processes, welding process, proc'),
  field(
    'qualDate',
    'Test date',
    'test date, original test, original test date, qualification date, date qualified, qualified on, qual date, date tested, tested, date welded, date of welding, date',
  ),
  field(
    'maxThk',
    'Max thickness qualified',
    'thickness qualified, qualified thickness, qualified thk, max thickness, thk qualified, max t, thickness range, thk range, deposit thickness, max thk, max deposit, deposit, thickness, thk, wall qualified, wall range',
  ),
  field(
    'diaQual',
    'Diameter qualified',
    'diameter qualified, diameter, diameter range, dia, dia range, pipe diameter, pipe dia, od qualified, od range, dia qualified, outside diameter qualified, min od, min dia, min diameter, min pipe od, od min, dia min, qualified dia, qualified diameter, qualified od',
  ),
  field(
    'positions',
    'Positions qualified',
    'position qualified, positions qualified, qualified position, qualified positions, positions, position, pos qualified, pos',
  ),
  field(
    'fNo',
    'F-No',
    // The designation of ISO 9606 has the group of the filler: "141 T BW FM5 S s2".
    'f-no, f no, fno, f number, f-no qualified, f number qualified, filler f-no, filler group, filler material group, fm, designation',
  ),
  field(
    'contDate',
    'Continuity verified to',
    'last welded, last weld, last weld date, date last welded, last activity, last used, last date used, last use, last confirmation, last confirmed, verified to, continuity verified to',
  ),
  field('wps', 'WPS followed', 'wps, wps followed, wps no, wps used'),
  field('result', 'Test result', 'result, test result, results, pass/fail, status, test status'),
]

/**
 * The same heading may mean something else here than in the WPQ log: "Date" and "Date welded" feed
 * `qualDate` there, but the day of use, `date`, here. With "Date | Test date" the first goes to
 * `date` and the second to `qualDate`, both as equal headings in the first pass. A longer heading
 * that speaks of a release is refused to `date`, since none of its synonyms has such a word, but
 * not to `released`, whose own synonyms do. Moving "released" or "release date" to another field
 * would move that permission too.
 */
export const CONTINUITY_LOG: readonly ImportField[] = [
  field(
    'stamp',
    'Welder stamp',
    'stamp, welder stamp, welder id, id, id no, stamp no, symbol, welder no, stencil, stencil (id), stencil id, welder stencil, stamp id',
  ),
  field(
    'name',
    'Welder name',
    'name, welder name, welder, employee, employee name, name surname, name and surname, surname, last name',
  ),
  field(
    'process',
    'Process',
    'process, processes, welding process, process(es) qualified, processes qualified, process qualified, process(es), proc',
  ),
  field(
    'date',
    'Date used',
    'date used, date, last weld, last used, date welded, continuity date, weld date, last activity, last date used, date of use, most recent use, last use',
  ),
  field(
    'ref',
    'Job / reference',
    'job, reference, job / reference, job reference, project, ref, notes, remarks, report, job number, job no, job #',
  ),
  field(
    'qualDate',
    'Date tested (updates the WPQ)',
    'date tested, test date, date qualified, qualification date, qualified date, qual date, wpq date, initial qualification',
  ),
  field('released', 'Date released', 'date released, released, release date, termination date, date terminated'),
]
