// What a new user does first: from the demo project to the first weld of their own.
import { db } from '../../../base/kernel/window/database.ts'
import { EXT, type FirstStep } from '../../../base/kernel/window/registry.ts'
import { remembered } from '../../../base/page/remembered.ts'
import { loadDemo } from './demo.ts'
import { isDemo, isFromDemo } from './demo-removal.ts'

/**
 * Kept apart from the records, so the step stays ticked once the demo project is gone from them.
 */
const demoTried = remembered('tolvex-demo-tried', false)

const realProjects = () => db.projects.filter(project => !isDemo(project))

/** Whether any of these records is of a real project. */
export function hasReal(records: readonly { projectId: string }[]): boolean {
  const real = new Set(realProjects().map(({ id }) => id))
  return records.some(({ projectId }) => real.has(projectId))
}

const STEPS: FirstStep[] = [
  {
    place: 10,
    title: 'Practice on the demo project',
    text: 'See every check working on sample welds.',
    act: 'demo',
    // Either sign is enough: the flag set when the demo was loaded, or a demo project among the
    // records.
    isDone: () => demoTried.get() || db.projects.some(isDemo),
  },
  {
    place: 20,
    title: 'Create your project and set the rules',
    text: 'Name, client, default NDE %, line classes.',
    screen: 'settings',
    // A bare project does not count: it needs a client or at least one line class, and an empty or
    // absent list is no class.
    isDone: () => realProjects().some(({ client, settings }) => client || settings.lineClasses?.length),
  },
  {
    place: 40,
    title: 'Load your WPSs',
    text: 'Excel register or the PDF forms.',
    screen: 'wps',
    // An empty register passes "every", so the step stays open until at least one WPS is not from
    // the demo.
    isDone: () => !db.wps.every(isFromDemo),
  },
  {
    place: 50,
    title: 'Load your welders',
    text: 'WPQs and continuity — shared by every project.',
    screen: 'welders',
    isDone: () => !db.welders.every(isFromDemo),
  },
  {
    place: 60,
    title: 'Import your weld log',
    text: 'Excel / CSV with column matching, or straight from the isos.',
    screen: 'data',
    isDone: () => hasReal(db.welds),
  },
]

export function installFirstSteps(): void {
  EXT.firstSteps.push(...STEPS)
  // The flag is set before the load itself, so even a load that throws counts as tried.
  loadDemo.extend(next => () => {
    demoTried.set(true)
    next()
  })
}
