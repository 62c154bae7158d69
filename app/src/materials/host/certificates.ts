// Reads the certificates of mill test reports on a background thread.
import type { Handlers } from '../../kernel/common/bridge.ts'
import { inBackground } from '../../kernel/host/background.ts'
import type { MaterialChannels } from '../common/channels.ts'

const { readMTR } = inBackground<typeof import('../../readers/mill-tests/report.ts')>(
  import.meta.resolve('../../readers/mill-tests/report.ts'),
  { seconds: 120 },
)

export const materialHandlers = (): Handlers<MaterialChannels> => ({
  'materials:certificates': document => readMTR(document),
})
