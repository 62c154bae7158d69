// The range of base metal thickness that a procedure qualifies in groove welds.

import { inches, lengthText } from '../../../trade/lengths.ts'
import { type Form, isLabelled, placesOf, type Wording } from './fields.ts'
import { withUnit } from './lines.ts'
import { withoutMaterials } from './material-spec.ts'
import { ofBoth } from './pipe-diameter.ts'
import { thicknessRange } from './thickness.ts'

const BASE_METAL: readonly Wording[] = [
  ['thk', 'range group qualified base metal material wall pipe plate groove joint no'],
  ['thk groove', 'range qualified base metal material wall pipe plate weld'],
  ['max thk qualified', 'base metal material groove'],
  ['max thk base metal', 'groove'],
  ['base metal', 'range qualified groove'],
  ['base material', 'range qualified groove'],
]
/** "Pipe diameter and wall thickness:   2.375 in. thru 12.750 in.   0.188 in. thru 0.750 in." */
const WITH_DIAMETER: readonly Wording[] = [['dia thk', 'pipe outside wall range qualified']]

/** Least and greatest in inches; deposits and single passes have ranges too. */
export function baseThickness(form: Form): [string, string] {
  for (const [at, { words, remark, line }] of form.fields.entries()) {
    const isBoth = isLabelled(words, WITH_DIAMETER)
    if ((!isBoth && !isLabelled(words, BASE_METAL)) || isOfDeposit(form, at)) continue
    for (const cells of placesOf(form, at)) {
      const value = withoutMaterials((isBoth ? ofBoth(cells)[1] : cells[0]) ?? '').split(/fillet/i)[0]!
      const range =
        thicknessRange(value, remark) ??
        (isOfBaseMetal(form, at) ? single(words.includes('max') ? `${value} max` : withUnit(value, remark)) : null)
      if (range) return widest(form, line, range)
    }
  }
  return ['', '']
}

/** A preheat is given for a thickness too. */
function isOfBaseMetal({ fields }: Form, at: number): boolean {
  const { words, line, values } = fields[at]!
  const hasTemperature = fields.slice(at, at + 3).some(field => field.line === line && field.words.includes('temp'))
  return (
    words.includes('thk') &&
    (words.length > 1 || (values.length > 0 && !hasTemperature) || fields[at + 1]?.words[0] === 'groove')
  )
}

/** "Weld metal" or "Deposit" stands before or above. */
function isOfDeposit(form: Form, at: number): boolean {
  const [before, own] = [form.fields[at - 1], form.fields[at]!]
  const isNear = before && own.line - before.line <= 1 && !before.values.length
  return Boolean(
    isNear &&
      isLabelled(before.words, [
        ['weld metal', 'deposit thk'],
        ['deposit', 'thk range weld metal'],
      ]),
  )
}

const LIMIT =
  /^(?:(max\w*\.?|up to|≤|<)|(min\w*\.?|from|over|≥|>))?\s*((?:\d{1,2}[ -])?[\d.,]{1,8}(?:\/\d{1,2})?\s*(?:mm|in\w*\.?|["”″])?)\s*(?:(max\w*\.?|and under)|(min\w*\.?|and over|and up|\+))?$/i

/** "3/4 in.", "up to 3/4 in." or "1/8 in. and over". */
function single(value: string): [string, string] | null {
  const [, upTo, from, length = '', max, min] = LIMIT.exec(value.trim()) ?? []
  // A bare 8 may be millimetres.
  if (!Number.isFinite(inches(length)) || !/[.,/]\d|mm|in|["”″]/i.test(value)) return null
  if (upTo || max) return ['', lengthText(length)]
  return [lengthText(length), from || min ? 'Unlimited' : lengthText(length)]
}

const HEAT_TREATED = /PWHT|heat[ -]?treat/i

/** Without and with heat treatment a procedure qualifies for two ranges; the register has one. */
function widest(form: Form, line: number, range: [string, string]): [string, string] {
  const cells = form.lines.slice(line, line + 3).flatMap(row => row.map(({ text }) => text))
  const parts = cells.filter(text => HEAT_TREATED.test(text)).flatMap(text => text.split(/[,;](?!\d)/))
  const ranges = [range, ...parts.map(part => thicknessRange(part)).filter(found => found !== null)]
  const by = (at: 0 | 1) => ranges.map(found => found[at]).sort((a, b) => inches(a)! - inches(b)!)
  return [by(0)[0]!, by(1).at(-1)!]
}
