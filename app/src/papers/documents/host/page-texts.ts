// The texts of a PDF page: those of its text layer, and apart from them what was typed into the fields of a form or
// over the page.
import type { PDFPageProxy } from 'pdfjs-dist'
import type { TextItem } from 'pdfjs-dist/types/src/display/api.js'

type Annotation = Awaited<ReturnType<PDFPageProxy['getAnnotations']>>[number]

export type PageText = Pick<TextItem, 'str' | 'transform' | 'width'>

/** The page's own. */
export async function textLayer(page: PDFPageProxy): Promise<PageText[]> {
  const { items } = await page.getTextContent()
  return withBlanks(items.filter(item => 'str' in item)).map(text => ({ ...text, str: withoutRadicals(text.str) }))
}

/** Some fonts tell the radical ⼿ for the character 手, which looks the same. */
const withoutRadicals = (text: string): string =>
  text.replace(/[\u2e80-\u2fdf]/g, sign => CHARACTERS.get(sign) ?? sign.normalize('NFKC'))

/** Those that Unicode does not hold for the same */
const CHARACTERS = new Map(
  [
    '⻄西',
    '⻅见',
    '⻆角',
    '⻉贝',
    '⻋车',
    '⻓长',
    '⻔门',
    '⻘青',
    '⻚页',
    '⻛风',
    '⻝食',
    '⻢马',
    '⻣骨',
    '⻥鱼',
    '⻩黄',
    '⻬齐',
    '⻰龙',
  ].map(([sign, character]) => [sign!, character!]),
)

/** Some fonts of East Asia do not tell that a blank is one: then the same code stands for each, between the words too. */
export function withBlanks(texts: PageText[]): PageText[] {
  const [code, other] = new Set(texts.flatMap(({ str }) => str.match(CODE) ?? []))
  const isBetween = (text: PageText, at: number) =>
    text.str === code && touches(texts[at - 1], text) && touches(text, texts[at + 1])
  const isBlank =
    code && !other && (texts.some(isBetween) || texts.some(({ str }) => /\S/.test(str[str.indexOf(code) - 1] ?? '')))
  return isBlank ? texts.map(text => ({ ...text, str: text.str.replaceAll(code, ' ') })) : texts
}

const touches = (text: PageText | undefined, next: PageText | undefined): boolean =>
  text !== undefined &&
  next !== undefined &&
  text.transform[5] === next.transform[5] &&
  Math.abs(text.transform[4] + text.width - next.transform[4]) < 1

const CODE = /(?!\s)\p{Cc}/gu

/** Some fonts do not tell which letters they draw: then codes that mean nothing stand in place of many of them. */
export function isGibberish(texts: readonly PageText[]): boolean {
  const signs = texts.map(({ str }) => str.replace(/\s/g, '')).join('')
  return (signs.match(/[\p{Cc}\p{Co}\p{Cn}\ufffd]/gu) ?? []).length > signs.length / 10
}

export async function typedTexts(page: PDFPageProxy): Promise<PageText[]> {
  const seen = (await page.getAnnotations()).filter(({ annotationFlags = 0 }) => !(annotationFlags & HIDDEN))
  return seen.flatMap(annotation => {
    const lines = shownIn(annotation)
      .split(/\r\n?|\n/)
      .map(line => line.trimEnd())
    return lines.flatMap((line, at) => (line ? placed(annotation, line, at) : []))
  })
}

/** Flags of what is not shown on the screen. */
const HIDDEN = 2 | 32

function shownIn({ subtype, fieldType, fieldValue, ...field }: Annotation): string {
  if (subtype === 'FreeText') return field.contentsObj?.str ?? ''
  if (field.checkBox) return fieldValue === field.exportValue ? '☒' : '☐'
  if (field.radioButton) return fieldValue === field.buttonValue ? '☒' : '☐'
  if (fieldType === 'Tx') return fieldValue ?? ''
  if (fieldType !== 'Ch') return ''
  const options: { exportValue: string; displayValue: string }[] = field.options ?? []
  const shown = (value: string) => options.find(({ exportValue }) => exportValue === value)?.displayValue ?? value
  return [fieldValue ?? []].flat().map(shown).join(', ')
}

const USUAL_SIZE = 10
const PADDING = 2
/** Of a letter, in type sizes. */
const LETTER = 0.5

/** In a field for several lines the first one stands at the top, else in the middle. */
function placed({ rect, rotation = 0, ...field }: Annotation, str: string, at: number): PageText {
  const [x0, y0, x1, y1] = rect as [number, number, number, number]
  const [width, height] = rotation % 180 ? [y1 - y0, x1 - x0] : [x1 - x0, y1 - y0]
  const size = field.defaultAppearanceData?.fontSize || Math.min(USUAL_SIZE, 0.8 * height)
  const isAtTop = field.multiLine || field.subtype === 'FreeText'
  // From the middle of the field to the start of the line.
  const right = PADDING - width / 2
  const up = isAtTop ? height / 2 - (1 + 1.15 * at) * size : -0.35 * size
  const [cos, sin] = [Math.cos((rotation * Math.PI) / 180), Math.sin((rotation * Math.PI) / 180)]
  const x = (x0 + x1) / 2 + right * cos - up * sin
  const y = (y0 + y1) / 2 + right * sin + up * cos
  return {
    str,
    transform: [size * cos, size * sin, -size * sin, size * cos, x, y],
    width: Math.min(width - PADDING, LETTER * size * str.length),
  }
}
