// Beside the form: what the paper qualifies, or what still keeps a WPS from issue, while one types.
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { D11_MATCHING, d11Group } from '../../../trade/d11-steels.ts'
import { fmtIn } from '../../../trade/measures.ts'
import { steelOf } from '../../../trade/steels.ts'
import { type CodeId, codeOf } from '../../../trade/welding-codes.ts'
import { missingPqrResults, missingResults, wbPqrResult, wpqProblems } from '../common/coupon-tests.ts'
import { type PqrRanges, wpsFromPqr } from '../common/pqr-ranges.ts'
import { greatestThickness, preheatNeeded } from '../common/prequalified-checks.ts'
import type { Problem } from '../common/problems.ts'
import type { PqrRecord, WpqRecord, WpsDocRecord } from '../common/records.ts'
import { typingErrors } from '../common/typing-errors.ts'
import { welderRanges } from '../common/welder-ranges.ts'
import { basisOf, checkWps } from '../common/wps-checks.ts'
import { type Kind, type PaperOf, supportingPqrs } from './papers.ts'
import { baseText } from './ranges.ts'

/**
 * Builds the live side card of the paper being edited: a title, the problems, some notes and a
 * table of ranges with the clauses behind them. wbPanel picks the builder for the kind of paper
 * and turns the plain Panel it returns into HTML; the problems are handed in, as a list of the
 * sort problemsOf makes. The builders keep no state and work everything out from the paper on each
 * call. For a WPS, what it rests on (an SWPS, the prequalified rules or PQRs) decides both the
 * checks and the lines.
 */
interface Line {
  label: string
  value: Value
  /** The clause behind it. */
  basis?: string
}

interface Panel {
  title: string
  lines: (Line | false | undefined)[]
  notes?: string[]
  /** Said when there is no problem. */
  fine?: string
}

/**
 * Keyed by every Kind, so a new kind of paper does not compile until it has its checks here.
 */
const CHECKS: { [K in Kind]: (paper: PaperOf[K]) => Problem[] } = {
  wps: wps => {
    // A WPS with a basis of its own, SWPS or prequalified, may still carry PQR ids. They are left
    // out here, so that a rejected PQR it no longer rests on does not hold it up.
    const pqrs = basisOf(wps) ? [] : supportingPqrs(wps)
    // A PQR without a result counts as unqualified as well: of three with the results Accepted,
    // Rejected and blank, two are reported.
    const unqualified = pqrs.filter(({ result }) => result !== 'Accepted')
    return [...checkWps(wps, pqrs), ...unqualified.map(({ number }) => ({ text: `${number} is not qualified.` }))]
  },
  pqr: wbPqrResult,
  wpq: wpqProblems,
}

export const problemsOf = <K extends Kind>(kind: K, paper: PaperOf[K]): Problem[] => [
  ...typingErrors(paper),
  ...CHECKS[kind](paper),
]

/**
 * Filled while the module loads, ahead of the builders further down. That works because function
 * declarations are hoisted; as const arrows they would throw here.
 */
const PANELS: { [K in Kind]: (paper: PaperOf[K]) => Panel } = { wps: wpsPanel, pqr: pqrPanel, wpq: wpqPanel }

export function wbPanel<K extends Kind>(kind: K, paper: PaperOf[K], problems: readonly Problem[]): Html {
  const { title, lines, notes = [], fine } = PANELS[kind](paper)
  // Builders write optional lines as a condition and a line, which leaves false or undefined in
  // the list. These go first, because the count of what remains decides whether the hint is shown.
  const shown = lines.filter(line => !!line)
  // A problem with a field becomes a button that carries the field's path; one without, such as an
  // unqualified PQR, stays plain text. The fine text needs both an empty problem list and a
  // builder that supplies it, which the PQR and WPQ builders do not. An empty value prints as a
  // dash, so its label stays in view.
  return html`<aside class="card live-panel" aria-label="${title}" tabindex="0"><h2>${title}</h2>
    ${shown.length === 0 && html`<p class="muted">Fill in the coupon to see the ranges.</p>`}
    ${
      problems.length > 0
        ? html`<ul class="problems">${problems.map(
            ({ text, field }) =>
              html`<li>${field ? html`<button class="link" data-act="wb-problem" data-path="${field}">${text}</button>` : text}</li>`,
          )}</ul>`
        : fine && html`<p class="fine">${fine}</p>`
    }
    ${notes.map(note => html`<p class="small">• ${note}</p>`)}
    <dl>${shown.map(
      ({ label, value, basis }) =>
        html`<div><dt>${label}</dt><dd>${value || '—'} ${basis && html`<small>${basis}</small>`}</dd></div>`,
    )}</dl>
    <p class="muted small">Ranges are worked out from the clause shown, as short paraphrases. Check them against the edition in your contract before signing.</p>
  </aside>`
}

/**
 * A paper still in testing gets the same title as an accepted one; just a rejection changes the
 * wording.
 */
const titleOf = ({ result }: PqrRecord | WpqRecord): string =>
  result === 'Rejected' ? 'This would have qualified' : 'This qualifies'

function pqrPanel(pqr: PqrRecord): Panel {
  const { ranges, notes, tests } = wpsFromPqr(pqr)
  const { base, deposit, p, material, filler, positions, diameter, direction, preheatMin } = ranges
  const isAsme = codeOf(pqr).id === 'asme'
  // Without a base metal range the list is empty, and wbPanel then asks for the coupon. Preheat is
  // compared with undefined, so a minimum of 0 still shows as 0°F. Missing results join the notes
  // once the PQR is marked Accepted, and stand before the others.
  return {
    title: titleOf(pqr),
    lines: !base
      ? []
      : [
          { label: 'Base metal thickness', value: baseText(base), basis: base.basis },
          ...depositLines(deposit),
          p && { label: isAsme ? 'Base metals' : 'Materials', value: p.text, basis: p.basis },
          material && { label: 'Material group', value: material.text, basis: material.basis },
          filler && { label: 'Filler', value: filler.text, basis: filler.basis },
          positions && { label: 'Positions', value: positions.text, basis: positions.basis },
          diameter && { label: 'Pipe diameter', value: diameter.text, basis: diameter.basis },
          direction && { label: 'Direction', value: direction.text, basis: direction.basis },
          preheatMin !== undefined && {
            label: 'Minimum preheat on the WPS',
            value: `${preheatMin}°F`,
            basis: isAsme ? 'QW-406.1' : undefined,
          },
          { label: 'PWHT', value: pqr.pwht || 'None', basis: isAsme ? 'QW-407.1' : undefined },
          { label: 'Tests required', value: tests.join(', ') },
        ],
    notes: pqr.result === 'Accepted' ? [...missingPqrResults(pqr), ...notes] : notes,
  }
}

function wpsPanel(wps: WpsDocRecord): Panel {
  const basis = basisOf(wps)
  if (basis === 'swps') {
    // Spaces alone count as no designation, so the line then asks for one.
    const designation = wps.swps?.designation?.trim() || '(designation needed)'
    return {
      title: 'SWPS checklist',
      lines: [{ label: 'Qualified by', value: `AWS SWPS ${designation}`, basis: 'ASME IX QW-500' }],
      fine: 'SWPS conditions met — ready to approve.',
    }
  }
  if (basis === 'prequalified') {
    const joint = wps.prequal?.joint?.trim()
    return {
      title: 'Prequalified limits',
      lines: [
        {
          label: 'Qualified by',
          value: `Prequalified${joint ? ` · joint ${joint}` : ''}`,
          basis: 'AWS D1.1 Clause 5',
        },
        ...structuralLines(wps),
        {
          label: 'Not checked here',
          value:
            'Clause 5 pass size, root and fill layer thickness, electrode diameter and joint tolerances — check them against the WPS before approving.',
        },
      ],
      fine: 'Within the D1.1 prequalified limits checked here.',
    }
  }
  // Reached when the WPS has neither other basis. The closing line is unconditional, so even with
  // no PQR chosen the list is not empty and the coupon hint stays away.
  return {
    title: 'Checked against the PQR',
    lines: [
      ...supportingPqrs(wps).flatMap(supportLines),
      ...structuralLines(wps),
      {
        label: 'Not checked here',
        value: `${NOT_COMPARED[codeOf(wps).id]} — compare them with the PQR before approving.`,
      },
    ],
    fine: 'Inside what the PQR supports.',
  }
}

/** Variables of a WPS that its code holds against the PQR, too. */
const NOT_COMPARED: Record<CodeId, string> = {
  asme: 'Joint, shielding and backing gas, polarity, interpass temperature',
  d11: 'Joint, shielding gas, polarity, amps, volts and travel speed, interpass temperature',
  api1104: 'Joint design, shielding gas, polarity, travel speed, time from the root to the hot pass',
}

/**
 * Rows without a process are skipped, since the label is built from its name.
 */
const depositLines = (deposit: PqrRanges['deposit'] = []): Line[] =>
  deposit
    .filter(({ row }) => row.process)
    .map(({ row, max, basis }) => ({ label: `${row.process} deposit, max`, value: fmtIn(max), basis }))

/**
 * The thickness line stays even when the PQR yields no range, so that each supporting PQR is seen
 * by its number.
 */
function supportLines(pqr: PqrRecord): (Line | false)[] {
  const { base, deposit, preheatMin } = wpsFromPqr(pqr).ranges
  return [
    { label: `${pqr.number} supports`, value: baseText(base), basis: base?.basis },
    ...depositLines(deposit),
    preheatMin !== undefined && { label: 'Minimum preheat', value: `${preheatMin}°F` },
  ]
}

/** What AWS D1.1 says of the first base metal and the first filler. */
function structuralLines(wps: WpsDocRecord): (Line | false | undefined)[] {
  const [first] = wps.processes
  // For a code other than D1.1 this is false before the steel is looked up; a steel without a
  // group ends the same way, with no lines.
  const group = codeOf(wps).id === 'd11' && d11Group(steelOf(wps.base1?.spec), greatestThickness(wps))
  if (!group) return []
  // A WPS with no process rows has no first one, and the preheat line is then dropped while the
  // group line stays.
  const preheat = first && preheatNeeded(wps, first)
  return [
    {
      label: 'D1.1 base metal group',
      value: `Group ${group} · matching filler ${D11_MATCHING[group].text}`,
      basis: 'D1.1 Table 5.3',
    },
    preheat && {
      label: 'Prequalified min. preheat',
      value: `${preheat.least}°F at the max thickness (Category ${preheat.category})`,
      basis: 'D1.1 Table 5.8',
    },
  ]
}

/**
 * Each range gives a run of lines headed by its process in bold, so two processes make two runs in
 * one list. Thickness and diameter keep their line when absent and show a dash; base metals,
 * backing, progression, gas and transfer are left out instead.
 */
function wpqPanel(wpq: WpqRecord): Panel {
  return {
    title: titleOf(wpq),
    lines: welderRanges(wpq).flatMap(range => [
      { label: 'Process', value: html`<b>${range.process}</b>` },
      { label: 'Thickness (deposit)', value: range.thickness?.text, basis: range.thickness?.basis },
      { label: 'Diameter', value: range.diameter?.text, basis: range.diameter?.basis },
      { label: 'Positions', value: range.positions.text, basis: range.positions.basis },
      { label: 'Filler', value: range.f.text, basis: range.f.basis },
      range.p && { label: 'Base metals', value: range.p.text, basis: range.p.basis },
      range.backing !== undefined && { label: 'Backing', value: range.backing },
      range.progression !== undefined && { label: 'Progression', value: range.progression },
      range.gas !== undefined && { label: 'Backing gas', value: range.gas },
      range.transfer !== undefined && { label: 'Transfer', value: range.transfer },
    ]),
    notes: wpq.result === 'Accepted' ? missingResults(wpq) : [],
  }
}
