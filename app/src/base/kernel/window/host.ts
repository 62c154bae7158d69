// What the main window asks of the host, and hears from it. A failed request rejects with a sentence for the user.

import type { ClosingQuestions } from '../../desktop/common/bridge.ts'
import { connect } from '../../page/bridge.ts'
import type { AppChannels, AppNotices } from '../common/channels.ts'

export const { askHost, askHostWritten, askHostToWrite, onNotice, answer } = connect<
  AppChannels,
  AppNotices,
  ClosingQuestions
>()
