// The whole database as one type: every feature's records, joined here and nowhere else.
import type { CompletionRecords } from './completion/common/records.ts'
import type { IndustryProjectRecords, IndustrySettings } from './industry/common/records.ts'
import type { ItpProjectRecords, ItpRecords, ItpSettings } from './itp/common/records.ts'
import type { CoreRecords } from './kernel/common/records.ts'
import type { MailProjectRecords, MailRecords, MailSettings } from './mail/common/records.ts'
import type { ProcedureRecords } from './procedures/common/records.ts'
import type { QualityProjectRecords, QualityRecords, QualitySettings } from './quality/common/records.ts'
import type { NcrRecords } from './registers/common/ncrs.ts'
import type { RegisterRecords, RegisterSettings } from './registers/common/records.ts'
import type { SharingRecords } from './sharing/common/records.ts'
import type { SpecProjectRecords, SpecRecords } from './specs/common/records.ts'
import type { WeldingRecords, WeldingSettings } from './welding/common/records.ts'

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
    IndustrySettings {}
