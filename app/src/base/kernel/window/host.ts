// What the main window asks of the host, and hears from it. A failed request rejects with a sentence for the user.

import { connect } from '../../page/bridge.ts'
import type { AppChannels, AppNotices, AppQuestions } from '../common/channels.ts'

export const { askHost, askHostWritten, askHostToWrite, onNotice, answer } = connect<
  AppChannels,
  AppNotices,
  AppQuestions
>()
