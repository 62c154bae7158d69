// Tells a welder's name and stamp from the labels and empty fields that stand where they should.
import { notLabel } from './lines.ts'

export const isPersonName = (value: string): boolean =>
  notLabel(value) && !/[\d:]|^(?:identification|signature|symbol|type|welding|process|position)\b/i.test(value)

/** A short code in capitals or with a digit. Some forms ask for a social security number: it is not to be kept. */
export function isStamp(value: string): boolean {
  const isCode = /^[a-z0-9][a-z0-9-]{0,11}$/i.test(value) && /\d|^[A-Z-]+$/.test(value)
  const isWord = /^(?:position|process|symbol|welder|none)$/i.test(value)
  return isCode && !isWord && notLabel(value) && !/^\d{3}-\d\d-\d{4}$/.test(value)
}
