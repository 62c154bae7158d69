// Reads the certificates of mill test reports on a background thread.
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { inBackground } from '../../../base/kernel/host/background.ts'
import type { MaterialChannels } from '../common/channels.ts'

const { readMTR } = inBackground<typeof import('../../../papers/readers/mill-tests/report.ts')>(
  import.meta.resolve('../../../papers/readers/mill-tests/report.ts'),
  { seconds: 120 },
)

export const materialHandlers = (): Handlers<MaterialChannels> => ({
  'materials:certificates': document => readMTR(document),
})
