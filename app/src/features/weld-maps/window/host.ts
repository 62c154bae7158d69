// What the builder's window asks of its host, and hears from it. A failed request rejects with a sentence for the user.

import { connect } from '../../../base/page/bridge.ts'
import type { BuilderChannels, BuilderNotices, BuilderQuestions } from '../common/channels.ts'

export const { askHost, askHostWritten, onNotice, answer } = connect<
  BuilderChannels,
  BuilderNotices,
  BuilderQuestions
>()
