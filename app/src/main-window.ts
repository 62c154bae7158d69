// The main window: every feature's install() in order, then the data.
// What a feature adds to the window is all in its install().

import { installElements } from './base/kernel/window/elements.ts'
import { installKernel } from './base/kernel/window/install.ts'
import { installSideBar } from './base/kernel/window/side-bar.ts'
import { start } from './base/kernel/window/start.ts'
import { installPage } from './base/page/install.ts'
import { installReports } from './base/reports/window/data-screen.ts'
import { installCoatings } from './features/coatings/window/install.ts'
import { installCompletion } from './features/completion/window/install.ts'
import { installConnector } from './features/connector/window/install.ts'
import { installDrawings } from './features/drawings/window/drawings.ts'
import { installConsumables } from './features/filler-metal/window/consumables.ts'
import { installFlangeJoints } from './features/flange-joints/window/install.ts'
import { installGuide } from './features/guide/window/install.ts'
import { installHeat } from './features/heat-treatment/window/heat-treatment.ts'
import { installIndustry } from './features/industry/window/install.ts'
import { installInstruments } from './features/instruments/window/install.ts'
import { installIntake } from './features/intake/window/install.ts'
import { installItp } from './features/itp/window/install.ts'
import { installLabels } from './features/labels/window/labels.ts'
import { installMail } from './features/mail/window/install.ts'
import { installMaterials } from './features/materials/window/materials.ts'
import { installNcrs } from './features/ncrs/window/install.ts'
import { installPhotoMarkup } from './features/photos/window/photo-markup.ts'
import { installPipeline } from './features/pipeline/window/pipeline.ts'
import { installProcedures } from './features/procedures/window/install.ts'
import { installProduction } from './features/production/window/production.ts'
import { installWelderPerformance } from './features/production/window/welder-performance.ts'
import { installQuality } from './features/quality/window/install.ts'
import { installSchedule } from './features/schedule/window/install.ts'
import { installSharing } from './features/sharing/window/install.ts'
import { installSpecs } from './features/specs/window/install.ts'
import { installSpools } from './features/spools/window/install.ts'
import { installSuppliers } from './features/suppliers/window/suppliers.ts'
import { installSupport } from './features/support/window/install.ts'
import { installTestPacks } from './features/test-packs/window/install.ts'
import { installTurnover } from './features/turnover/window/install.ts'
import { installWeldMaps } from './features/weld-maps/window/builder-screen.ts'
import { installWelding } from './features/welding/window/install.ts'

// The calls below run one after another, once each, after all imported modules have been
// evaluated. Importing a feature's module does not call its install(), so a feature needs both the
// import and a call here. The order of these calls counts, not that of the imports, which are
// sorted by path. Page, kernel and reports come first, so what they set up is there for the
// features. An install() that throws ends the module at that point: the later ones and start() are
// not reached.
installPage()
installKernel()
installReports()
installWelding()
installQuality()
installSharing()
installIntake()
installMaterials()
installProcedures()
installMail()
installNcrs()
installInstruments()
installCoatings()
installPipeline()
installSpecs()
installItp()
installHeat()
// The production folder exports two installs from separate files, so both are called here, this
// one first.
installWelderPerformance()
installProduction()
installDrawings()
installSchedule()
installConsumables()
installSuppliers()
installTestPacks()
installFlangeJoints()
installSpools()
installLabels()
installPhotoMarkup()
installIndustry()
installCompletion()
installTurnover()
installWeldMaps()
installConnector()
installSupport()
installGuide()
// The last two installs belong to the kernel again, yet stand after every feature, so they can
// work with what the features have added. The call for a new feature goes above this line, or it
// would run after them.
installElements()
installSideBar()

// By now every install() has returned. `void` drops the result, so the module ends here without
// waiting for start() to finish.
void start()
