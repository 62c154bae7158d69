// Opening the papers that records point to.
import { toast } from '../../page/toast.ts'
import { qc } from './qc.ts'
import { EXT } from './registry.ts'

export function installDocuments(): void {
  EXT.actions['open-doc'] = async button => {
    if (!(await qc.openDoc(button.dataset.doc ?? ''))) toast('That PDF is no longer in the documents folder')
  }
}
