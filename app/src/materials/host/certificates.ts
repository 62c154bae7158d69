// Reads the certificates of mill test reports on a background thread.
import type { Handlers } from '../../kernel/common/bridge.ts'
import { inBackground } from '../../kernel/host/background.ts'
import type { readMTR } from '../../readers/mill-tests/report.ts'
import type { MaterialChannels } from '../common/channels.ts'

const readInBackground = inBackground<typeof readMTR>(
  import.meta.resolve('../../readers/mill-tests/report.ts'),
  'readMTR',
  { seconds: 120 },
)

export const materialHandlers = (): Handlers<MaterialChannels> => ({
  'materials:certificates': document => readInBackground(document),
})
