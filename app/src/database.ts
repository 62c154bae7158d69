// The whole database as one type: every feature's records, joined here and nowhere else.

import type { CoreRecords } from './base/kernel/common/records.ts'
import type { CompletionRecords } from './features/completion/common/records.ts'
import type { IndustryProjectRecords, IndustrySettings } from './features/industry/common/records.ts'
import type { InstrumentRecords, InstrumentSettings } from './features/instruments/common/records.ts'
import type { ItpProjectRecords, ItpRecords, ItpSettings } from './features/itp/common/records.ts'
import type { MailProjectRecords, MailRecords, MailSettings } from './features/mail/common/records.ts'
import type { NcrRecords } from './features/ncrs/common/ncrs.ts'
import type { ProcedureRecords } from './features/procedures/common/records.ts'
import type { QualityProjectRecords, QualityRecords, QualitySettings } from './features/quality/common/records.ts'
import type { RegisterRecords, RegisterSettings } from './features/registers/common/records.ts'
import type { SharingRecords } from './features/sharing/common/records.ts'
import type { SpecProjectRecords, SpecRecords } from './features/specs/common/records.ts'
import type { WeldingRecords, WeldingSettings } from './features/welding/common/records.ts'

export interface Database
  extends CoreRecords,
    WeldingRecords,
    QualityRecords,
    ProcedureRecords,
    SpecRecords,
    SharingRecords,
    ItpRecords,
    RegisterRecords,
    MailRecords,
    NcrRecords,
    InstrumentRecords,
    CompletionRecords {}

/** What a project keeps beside its settings. */
export interface ProjectRecords
  extends QualityProjectRecords,
    SpecProjectRecords,
    ItpProjectRecords,
    IndustryProjectRecords,
    MailProjectRecords {}

/** What a project keeps in `settings`. */
export interface ProjectSettings
  extends WeldingSettings,
    QualitySettings,
    ItpSettings,
    RegisterSettings,
    MailSettings,
    InstrumentSettings,
    IndustrySettings {}
