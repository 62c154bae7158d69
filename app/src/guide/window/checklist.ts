// "Getting started": what a new user does first. It ticks itself off from the data.
import { db } from '../../kernel/window/database.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { afterHeading, go, render } from '../../kernel/window/screen.ts'
import { type Html, html } from '../../page/html.ts'
import { remembered } from '../../page/remembered.ts'
import { toast } from '../../page/toast.ts'
import { loadDemo } from '../../welding/window/demo.ts'
import { isDemo, isFromDemo } from '../../welding/window/demo-removal.ts'

const hidden = remembered('tolvex-checklist-hidden', false)
const demoTried = remembered('tolvex-demo-tried', false)

const realProjects = () => db.projects.filter(project => !isDemo(project))

interface Step {
  title: string
  text: string
  /** The screen that the step opens; the demo is loaded instead. */
  screen?: string
  isDone: () => boolean
}

const STEPS: Step[] = [
  {
    title: 'Practice on the demo project',
    text: 'See every check working on sample welds.',
    isDone: () => demoTried.get() || db.projects.some(isDemo),
  },
  {
    title: 'Create your project and set the rules',
    text: 'Name, client, default NDE %, line classes.',
    screen: 'settings',
    isDone: () => realProjects().some(({ client, settings }) => client || settings.lineClasses?.length),
  },
  {
    title: 'Load your WPSs',
    text: 'The procedures that every weld is checked against.',
    screen: 'wps',
    isDone: () => !db.wps.every(isFromDemo),
  },
  {
    title: 'Load your welders',
    text: 'WPQs and continuity — shared by every project.',
    screen: 'welders',
    isDone: () => !db.welders.every(isFromDemo),
  },
  {
    title: 'Enter your welds',
    text: 'Each new weld starts as the next one of the last.',
    screen: 'welds',
    isDone: () => {
      const real = new Set(realProjects().map(({ id }) => id))
      return db.welds.some(weld => real.has(weld.projectId))
    },
  },
]

function checklist(): Html | '' {
  const done = STEPS.map(step => step.isDone())
  const count = done.filter(Boolean).length
  if (hidden.get() || count === STEPS.length) return ''
  const share = Math.round((count / STEPS.length) * 100)
  return html`<section class="card checklist">
    <div class="section-head"><div><h2>Getting started</h2>
        <p>${count} of ${STEPS.length} done · about an hour for your first project</p></div>
      <div class="bar" role="img" aria-label="${share}% done"><i style="width: ${share}%"></i></div>
      <button class="button small" data-act="gs-hide" title="Hide the checklist (bring it back from ${home()})">Hide</button></div>
    <ol>${STEPS.map(
      ({ title, text, screen }, at) =>
        html`<li><button class="step${done[at] && ' done'}" ${
          screen ? html`data-act="go" data-v="${screen}"` : html`data-act="demo"`
        }><span class="number">${done[at] ? '✓' : at + 1}</span><b>${title}</b><small class="muted">${text}</small></button></li>`,
    )}</ol>
  </section>`
}

/** Where a hidden checklist is brought back. */
const HOME = 'data'
const home = (): string => EXT.views[HOME]?.label ?? ''

const hiddenNote = (): Html | '' =>
  hidden.get()
    ? html`<section class="card danger"><span><b>Getting started checklist</b> is hidden.</span>
        <span class="buttons"><button class="button small" data-act="gs-show">Show it again</button>
          <button class="button small" data-act="g-shortcuts">Keyboard shortcuts</button></span></section>`
    : ''

export function installChecklist(): void {
  afterHeading.add(screen => (screen === 'dashboard' ? checklist() : screen === HOME ? hiddenNote() : ''))
  EXT.actions['gs-hide'] = () => {
    hidden.set(true)
    render()
    toast(`Checklist hidden — bring it back from ${home()}`)
  }
  EXT.actions['gs-show'] = () => {
    hidden.set(false)
    go('dashboard')
  }
  loadDemo.extend(next => () => {
    demoTried.set(true)
    next()
  })
}
