// The whole database as one type: every feature's records, joined here and nowhere else.

import type { CoatingRecords } from './features/coatings/common/records.ts'
import type { CompletionRecords } from './features/completion/common/records.ts'
import type { ConnectorRecords } from './features/connector/common/records.ts'
import type { DrawingRecords } from './features/drawings/common/records.ts'
import type { FillerMetalRecords, FillerMetalSettings } from './features/filler-metal/common/records.ts'
import type { FlangeJointRecords } from './features/flange-joints/common/records.ts'
import type { IndustryProjectRecords, IndustrySettings } from './features/industry/common/records.ts'
import type { InstrumentRecords, InstrumentSettings } from './features/instruments/common/records.ts'
import type { ItpProjectRecords, ItpRecords, ItpSettings } from './features/itp/common/records.ts'
import type { MailProjectRecords, MailRecords, MailSettings } from './features/mail/common/records.ts'
import type { NcrRecords } from './features/ncrs/common/ncrs.ts'
import type { PipelineProjectSettings } from './features/pipeline/common/records.ts'
import type { ProcedureRecords } from './features/procedures/common/records.ts'
import type { ProductionFigureSettings } from './features/production/common/records.ts'
import type { QualityProjectRecords, QualityRecords, QualitySettings } from './features/quality/common/records.ts'
import type { ScheduleRecords } from './features/schedule/common/records.ts'
import type { SharingRecords } from './features/sharing/common/records.ts'
import type { SpecProjectRecords, SpecRecords } from './features/specs/common/records.ts'
import type { SpoolRecords, SpoolSettings } from './features/spools/common/records.ts'
import type { SupplierRecords } from './features/suppliers/common/records.ts'
import type { TestPackRecords } from './features/test-packs/common/records.ts'
import type { TurnoverSettings } from './features/turnover/common/records.ts'
import type { WeldingRecords, WeldingSettings } from './features/welding/common/records.ts'

/**
 * The imports above make this file a module, so the block adds to the interfaces of records.ts
 * instead of declaring a module anew. The path is resolved from this file and must move with it.
 * All of it is types: nothing here exists at run time, and no record gets a first value here.
 */
declare module './base/kernel/common/records.ts' {
  // A feature's records become part of the database type by an import above and a name in this
  // list. Two features may not give one key different types: the compiler then refuses the whole
  // interface.
  interface Database
    extends WeldingRecords,
      QualityRecords,
      ProcedureRecords,
      SpecRecords,
      SharingRecords,
      ItpRecords,
      DrawingRecords,
      FillerMetalRecords,
      SupplierRecords,
      MailRecords,
      NcrRecords,
      InstrumentRecords,
      TestPackRecords,
      FlangeJointRecords,
      CoatingRecords,
      SpoolRecords,
      ScheduleRecords,
      CompletionRecords,
      ConnectorRecords {}

  // What is kept for each project apart, where Database holds what is kept once. A feature can
  // stand in both, as quality, specs, ITP and mail do, with a separate type for each.
  interface Project
    extends QualityProjectRecords,
      SpecProjectRecords,
      ItpProjectRecords,
      IndustryProjectRecords,
      MailProjectRecords {
    /**
     * One key shared by many features, so their parts are joined in ProjectSettings first; if each
     * brought its own `settings`, the types would clash. ProjectSettings is not exported: other
     * code reaches it as Project['settings'].
     */
    settings: ProjectSettings
  }
}

/** What a project's rules and forms are set to. */
interface ProjectSettings
  extends WeldingSettings,
    QualitySettings,
    ItpSettings,
    ProductionFigureSettings,
    FillerMetalSettings,
    MailSettings,
    InstrumentSettings,
    PipelineProjectSettings,
    SpoolSettings,
    TurnoverSettings,
    IndustrySettings {}
