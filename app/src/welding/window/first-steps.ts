// What a new user does first: from the demo project to the first weld of their own.
import { db } from '../../kernel/window/database.ts'
import { EXT, type FirstStep } from '../../kernel/window/registry.ts'
import { remembered } from '../../page/remembered.ts'
import { loadDemo } from './demo.ts'
import { isDemo, isFromDemo } from './demo-removal.ts'

/**
 * Keeps the first step done after the demo project has been removed again.
 */
const demoTried = remembered('tolvex-demo-tried', false)

const realProjects = () => db.projects.filter(project => !isDemo(project))

const STEPS: FirstStep[] = [
  {
    title: 'Practice on the demo project',
    text: 'See every check working on sample welds.',
    act: 'demo',
    isDone: () => demoTried.get() || db.projects.some(isDemo),
  },
  {
    title: 'Create your project and set the rules',
    text: 'Name, client, default NDE %, line classes.',
    screen: 'settings',
    // A name alone does not finish this step: one project outside the demo needs a client or at
    // least one line class.
    isDone: () => realProjects().some(({ client, settings }) => client || settings.lineClasses?.length),
  },
  {
    title: 'Load your WPSs',
    text: 'Excel register or the PDF forms.',
    screen: 'wps',
    // On an empty register every() is true, so the step stays open; a single WPS from outside the
    // demo closes it.
    isDone: () => !db.wps.every(isFromDemo),
  },
  {
    title: 'Load your welders',
    text: 'WPQs and continuity — shared by every project.',
    screen: 'welders',
    isDone: () => !db.welders.every(isFromDemo),
  },
  {
    title: 'Import your weld log',
    text: 'Excel / CSV with column matching, or straight from the isos.',
    screen: 'data',
    isDone: () => {
      // Welds carry only their project's id, so those of the demo are ruled out through the
      // projects.
      const real = new Set(realProjects().map(({ id }) => id))
      return db.welds.some(weld => real.has(weld.projectId))
    },
  },
]

export function installFirstSteps(): void {
  EXT.firstSteps.push(...STEPS)
  // Wraps loadDemo; the flag is set before the load itself runs.
  loadDemo.extend(next => () => {
    demoTried.set(true)
    next()
  })
}
