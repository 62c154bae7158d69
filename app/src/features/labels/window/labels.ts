// "Labels & photos": sheets of labels whose QR codes open a weld, a spool, a test pack … on a phone.
import { today } from '../../../base/kernel/common/days.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { render, screenHead } from '../../../base/kernel/window/screen.ts'
import { installSearch, searchBox } from '../../../base/kernel/window/search-box.ts'
import { chips } from '../../../base/page/chips.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { qrOnScreen } from '../../../base/page/qr-code.ts'
import { toast } from '../../../base/page/toast.ts'
import { exportName } from '../../../base/reports/common/file-name.ts'
import { saveSheets } from '../../../base/reports/window/report-page.ts'
import { sizeUnit } from '../../welding/window/size-unit.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { LABEL_KINDS, type LabelItem, type LabelKey, labelItems } from '../common/label-items.ts'
import { labelSheets } from './label-sheets.ts'

/**
 * The view, the printing and the actions below share these two. They live as long as the window
 * does, so the choice is still there when the user comes back to the screen.
 */
let kind: LabelKey = 'welds'
let filter = ''

/**
 * Limits the cards on the screen, each of which needs a drawn code; printing takes the full list.
 */
const MOST_SHOWN = 60
const QR_SIZE = 64

/**
 * The key must name all that the list depends on besides the records: kind, filter and unit. Were
 * one left out, a list made for another choice could come back. The view and the printing both
 * call this, so the count on the button is that of the labels printed.
 */
const labels = (): LabelItem[] =>
  memoData(`labels ${kind} ${filter} ${sizeUnit()}`, () =>
    labelItems(kind, filter, {
      welds: pWelds(),
      spools: mine('spools'),
      testPacks: mine('testPacks'),
      joints: mine('joints'),
      equipment: db.equipment,
      sizeUnit: sizeUnit(),
    }),
  )

function labelsView(): Html {
  const all = labels()
  return html`${screenHead(
    'Labels & photos',
    'Print QR label sheets (30 per Letter page, Avery 5160 size) for welds, spools, test packs, flange joints and equipment — scanning a label with a phone camera opens that item in Tolvex Inspector. Mark up a photo with arrows, circles and notes and attach it to a weld.',
    html`<button class="button main-action" data-act="labels-pdf" data-once>Print label sheet (${all.length.toLocaleString('en')})</button>`,
  )}
  <div class="toolbar">${chips(
    'label-kind',
    kind,
    Object.entries(LABEL_KINDS).map(([key, { name }]) => [key, name] as const),
  )}${searchBox('label-filter', filter, 'Filter: drawing, system, number…', 'Filter the labels')}</div>
  ${all.length === 0 && html`<p class="empty card">Nothing to label here.</p>`}
  ${all.length > MOST_SHOWN && html`<p class="muted between">Showing ${MOST_SHOWN} of ${all.length.toLocaleString('en')}; all are printed.</p>`}
  <div class="labels">${all
    .slice(0, MOST_SHOWN)
    .map(
      ({ code, big, small }) =>
        html`<div class="card">${qrOnScreen(code, QR_SIZE)}<div><b>${big}</b><p class="muted">${small}</p></div></div>`,
    )}</div>`
}

/**
 * Takes the list as filtered at the moment of the click, and stops before any file is named if it
 * is empty.
 */
async function printLabels(): Promise<void> {
  const items = labels()
  if (items.length === 0) return toast('Nothing to print')
  // Worked out before the codes are drawn, so the file is named after the kind that its items came
  // from even if the user picks another one meanwhile.
  const name = exportName(proj().name, `${LABEL_KINDS[kind].name} labels`, today(), 'pdf')
  await saveSheets(name, await labelSheets(items), 'Label sheet saved — print at 100% (no scaling)')
}

/**
 * Ties the screen to the app. The action names must match those in labelsView: the button's
 * data-act, the name given to the chips and that of the search box.
 */
export function installLabels(): void {
  EXT.views.labels = { draw: labelsView, label: 'Labels & photos', icon: 'labels', section: 'Field QC', place: 80 }
  EXT.actions['label-kind'] = ({ dataset }) => {
    // The chips carry the keys of LABEL_KINDS, hence the cast; labelItems would fail on an unknown
    // key. It is set before the redraw because the view reads it.
    kind = dataset.v as LabelKey
    render()
  }
  installSearch('label-filter', text => {
    filter = text
  })
  EXT.actions['labels-pdf'] = printLabels
}
