// Drafts a plan from a client specification, or from the governing codes alone.
import { today } from '../../../base/kernel/common/days.ts'
import { nextNumber, projectCode } from '../../../base/kernel/common/references.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { commit, showScreen } from '../../../base/kernel/window/screen.ts'
import { toast } from '../../../base/page/toast.ts'
import { clientAddress } from '../../mail/window/compose.ts'
import { specTag } from '../../specs/common/spec-tag.ts'
import { gov, lib } from '../../specs/window/codes-in-force.ts'
import { generate } from '../common/generate.ts'
import { kindOfWork } from '../common/kind-of-work.ts'
import type { ItpRecord } from '../common/records.ts'
import { showItp } from './itp-state.ts'

/**
 * With no id, or one that matches no specification, spec stays undefined and the plan rests on the
 * governing codes alone.
 */
export function buildItp(specId = ''): void {
  const spec = db.specs.find(({ id }) => id === specId)
  // Spreading an undefined spec adds nothing, so generate then gets an object without that key.
  const rows = generate({ ...(spec && { spec }), project: proj(), lib: lib(), governing: gov() })
  const source = spec ? specTag(spec) : 'governing codes'
  // A specification with an empty title falls back to "piping". The kind of work is asked for only
  // when there is no specification.
  const subject = spec ? spec.meta.title || 'piping' : kindOfWork(gov(), proj().industry).subject
  // The number is worked out from two lists, the numbers of this project's plans and those of all
  // plans in the database. Revision and status are repeated in the first history entry, so the two
  // must agree.
  const itp: ItpRecord = {
    id: uid(),
    projectId: proj().id,
    specId: spec?.id ?? '',
    docNo: nextNumber(
      `ITP-${projectCode(proj())}`,
      mine('itps').map(({ docNo }) => docNo),
      db.itps.map(({ docNo }) => docNo),
    ),
    title: `Inspection and Test Plan — ${subject}`,
    rev: '0',
    status: 'draft',
    created: today(),
    rows,
    clientEmail: clientAddress(),
    cc: '',
    history: [{ rev: '0', status: 'draft', date: today(), note: `Drafted from ${source}` }],
  }
  // Stored before showItp is given its id, so that the plan can already be found.
  db.itps.push(itp)
  showScreen('itp')
  showItp(itp.id)
  commit(itp)
  // Counts client holds only. Client points H, W and H give 2, and a hold of the third party or of
  // QC adds nothing.
  const holds = rows.filter(({ client }) => client === 'H').length
  toast(
    `ITP drafted: ${rows.length} activities, ${plural(holds, 'client hold point')} — review and edit before issuing`,
  )
}
