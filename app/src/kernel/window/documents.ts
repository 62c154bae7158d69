// Opening the papers that records point to.
import { showFailure } from '../../page/toast.ts'
import { qc } from './qc.ts'
import { EXT } from './registry.ts'

export function installDocuments(): void {
  EXT.actions['open-doc'] = async button => {
    const { doc = '' } = button.dataset
    // False means that the document could not be found; a rejected call is left to whoever runs
    // the action.
    if (!(await qc.openDoc(doc))) showFailure(`That PDF is no longer in the documents folder: ${doc}`)
  }
}
