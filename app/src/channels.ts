// Everything that passes between the host and the main window, joined from its features.
// A channel is a function: what the window asks, and what the host answers.
// Only plain data crosses.

import type { ReportChannels } from './base/reports/common/channels.ts'
import type { ConnectorChannels, ConnectorNotices, ConnectorQuestions } from './features/connector/common/channels.ts'
import type { IntakeChannels } from './features/intake/common/channels.ts'
import type { ItpChannels } from './features/itp/common/channels.ts'
import type { MailChannels } from './features/mail/common/channels.ts'
import type { MaterialChannels } from './features/materials/common/channels.ts'
import type { ScheduleChannels } from './features/schedule/common/channels.ts'
import type { SharingChannels, SharingNotices } from './features/sharing/common/channels.ts'
import type { SpecChannels } from './features/specs/common/channels.ts'
import type { SupportChannels, SupportNotices } from './features/support/common/channels.ts'
import type { WeldMapChannels, WeldMapQuestions } from './features/weld-maps/common/channels.ts'
import type { IsometricChannels } from './papers/isometrics/common/channels.ts'

declare module './base/kernel/common/channels.ts' {
  interface AppChannels
    extends ReportChannels,
      IntakeChannels,
      MaterialChannels,
      SharingChannels,
      SpecChannels,
      ScheduleChannels,
      ItpChannels,
      IsometricChannels,
      WeldMapChannels,
      MailChannels,
      ConnectorChannels,
      SupportChannels {}

  interface AppNotices extends SharingNotices, ConnectorNotices, SupportNotices {}

  interface AppQuestions extends WeldMapQuestions, ConnectorQuestions {}
}
