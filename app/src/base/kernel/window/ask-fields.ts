// A dialog that asks for some values, where they are no record of their own: why a revision is made, who approved it.
//   const values = await askFields({ title: 'New revision', fields: [{ k: 'note', label: 'Reason' }], check: … })
//   if (!values) return                                     // cancelled
import { cancelButton, closeModal, modal } from '../../page/dialogs.ts'
import { formData, part } from '../../page/dom.ts'
import { fieldError, hasHalfDay } from '../../page/fields.ts'
import { type Html, html } from '../../page/html.ts'
import { settle } from '../../page/patch.ts'
import { toast } from '../../page/toast.ts'
import { type Errors, type FieldDef, fieldsHtml, firstOf } from './record-fields.ts'
import { EXT } from './registry.ts'

export interface FieldsToAsk<Item> {
  title: string
  /** A line above the form. */
  about?: string
  fields: readonly FieldDef<Item>[]
  /** What the fields begin with. */
  values?: Partial<Item>
  /** Whether the record that the values are for is still there: the dialog closes when a colleague deletes it. */
  isThere?: () => boolean
  /** With an error the dialog stays. */
  check?: (values: Item) => Errors<Item> | undefined | Promise<Errors<Item> | undefined>
  saveLabel?: string
  /** What stands below the form. */
  extra?: Html
  /** A button apart from the others, such as "Delete". */
  apart?: Html | false
  wide?: boolean
}

let save = async (): Promise<void> => {}

/** Answers the values as typed, without outer blanks; nothing when the user cancels. */
export async function askFields<Item extends object>(asked: FieldsToAsk<Item>): Promise<Item | undefined> {
  const { title, about, fields, values = {}, isThere, check, saveLabel = 'Save', extra, apart, wide } = asked
  let answer: Item | undefined
  const draw = () => ({
    title,
    wide,
    body: html`${about && html`<p class="muted">${about}</p>`}<form class="fields" id="askedFields" data-draft data-submit="save-fields">${fieldsHtml(fields, values as Partial<Item>)}</form>${extra}`,
    foot: html`${apart}${cancelButton}<button class="button main-action" data-act="save-fields" form="askedFields">${saveLabel}</button>`,
  })
  const closed = modal(() => {
    if (!isThere || isThere()) return draw()
    toast('This record was deleted meanwhile')
    return null
  })
  const saveOnce = async () => {
    const form = part<HTMLFormElement>('askedFields')
    if (hasHalfDay(form)) return
    // A double click saves once.
    save = async () => {}
    const typed = formData(form) as Item
    const wrong = firstOf(await check?.(typed))
    if (!form.isConnected) return
    if (wrong) {
      save = saveOnce
      return fieldError(form, ...wrong)
    }
    answer = typed
    settle(form)
    closeModal()
  }
  save = saveOnce
  await closed
  return answer
}

export function installAskFields(): void {
  EXT.actions['save-fields'] = () => save()
}
