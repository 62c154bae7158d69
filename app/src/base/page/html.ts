// Markup that cannot be broken by data: every value is escaped by itself,
// and only a piece made by the same tag goes in as it is.
// Attribute values must stand in quotes.

export type Value = Html | string | number | false | null | undefined | readonly Value[]

export class Html extends String {
  readonly safe = true
}

const SIGNS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

const esc = (value: unknown): string => String(value ?? '').replace(/[&<>"']/g, sign => SIGNS[sign]!)

const text = (value: Value): string =>
  value instanceof Html
    ? value.toString()
    : Array.isArray(value)
      ? value.map(text).join('')
      : value == null || value === false
        ? ''
        : esc(value)

export const html = (parts: TemplateStringsArray, ...values: Value[]): Html =>
  new Html(String.raw({ raw: parts }, ...values.map(text)))
