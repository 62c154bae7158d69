/*
 * Measures the processor time of what the turnover and completion screens work out, on a generated
 * project of 20,000 welds, with JSON.stringify of the same data beside it. The scope comes first,
 * because the completeness is worked out from it.
 */
import { generatedProject } from './tools/generated-project.ts'
import { NUMCMP } from './app/src/base/kernel/common/text.ts'
import { remember } from './app/src/base/kernel/common/remember.ts'
import { weldsOfPacks } from './app/src/features/test-packs/common/pack-welds.ts'
import { systemStatus, systemsOf } from './app/src/features/completion/common/systems.ts'
import { toScope } from './app/src/features/turnover/common/scope.ts'
import { toCompleteness } from './app/src/features/turnover/common/completeness.ts'
const data: any = generatedProject(20000)
// Lists that the generated project lacks become empty ones, so that the functions below find an
// array.
for (const k of ['punch', 'joints', 'ncrs', 'systemsMc', 'materials', 'testPacks']) data[k] ??= []
console.log(Object.fromEntries(Object.entries(data).map(([k, v]) => [k, Array.isArray(v) ? v.length : v])))
/**
 * Three runs, each printed, show how much slower the first is than the later ones.
 */
const cpu = (name: string, f: () => unknown) => { for (let i = 0; i < 3; i++) { const b = process.cpuUsage(); f(); const { user, system } = process.cpuUsage(b); console.log(name, Math.round((user + system) / 1000), 'ms cpu') } }
const sorted = data.welds.toSorted((a: any, b: any) => NUMCMP(a.weldNo, b.weldNo))
let scope: any
cpu('scope', () => { scope = toScope({ scope: 'project', pack: '', system: '', drawings: '' }, { welds: sorted, testPacks: data.testPacks, joints: data.joints, weldsOfPack: remember(weldsOfPacks(data.welds)) }) })
cpu('completeness', () => toCompleteness(scope, data))
cpu('systems', () => { const s = systemStatus({ ...data, project: data.projects[0] }); for (const one of systemsOf(data)) s(one) })
cpu('JSON', () => JSON.stringify(data))
