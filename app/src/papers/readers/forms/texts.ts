// Values that are texts: a description, a question and its answer run over any number of lines to the next label.
import { type Field, type Form, isLabelled, type Labels, placesOf, type Wording } from './fields.ts'

/** The likeliest text that passes the test, with what is "(continued)" on later pages. */
export const textFor = (form: Form, labels: Labels, accept: (text: string) => boolean): string =>
  labels.map(wordings => textUnder(form, wordings, accept)).find(Boolean) ?? ''

function textUnder(form: Form, wordings: readonly Wording[], accept: (text: string) => boolean): string {
  const texts = form.fields.flatMap((field, at) =>
    isLabelled(field.words, wordings) ? [{ text: textOf(form, at), isContinued: /cont/i.test(field.remark) }] : [],
  )
  const first = texts.findIndex(({ text }) => accept(text))
  if (first < 0) return ''
  const more = texts.slice(first + 1).filter(({ isContinued }) => isContinued)
  return [texts[first]!, ...more].map(({ text }) => text).join('\n')
}

/** Its cells stay three blanks apart, its lines on their own. */
function textOf(form: Form, at: number): string {
  const field = form.fields[at]!
  const next = form.fields[at + 1]
  const isHeading = !field.values.length && form.lines[field.line]!.length > 1
  const below = next?.line === field.line || isHeading ? [] : linesBelow(form, field, next?.line)
  const text = [field.values.join('   '), ...below].filter(Boolean).join('\n')
  return text || (placesOf(form, at)[0]?.join('   ') ?? '')
}

function linesBelow({ lines }: Form, { line, values }: Field, end?: number): string[] {
  const below = lines.slice(line + 1, end)
  // Beside a label that has its value in the next cell, such rows are fields of their own.
  const other = lines[line]!.length > 1 && values.length ? below.findIndex(cells => cells.length > 1) : -1
  return below.slice(0, other < 0 ? undefined : other).map(cells => cells.map(({ text }) => text).join('   '))
}
