// All that client specifications, codes and standards add to the window.

import { ofProject } from '../../../base/kernel/common/groups.ts'
import { command } from '../../../base/kernel/window/commands.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { drawFromTop, render } from '../../../base/kernel/window/screen.ts'
import { documentKinds } from '../../intake/window/kinds.ts'
import { packReq } from '../../test-packs/window/packs.ts'
import { hasReal } from '../../welding/window/first-steps.ts'
import { library } from '../common/codes/library.ts'
import { specFlags } from '../common/spec-flags.ts'
import { withClientTest } from '../common/test-requirement.ts'
import { installChecklistTab } from './checklist-tab.ts'
import { codeFindings } from './code-flags.ts'
import { installCodesChecklist } from './codes-checklist.ts'
import { installCodesLibrary } from './codes-library.ts'
import { codesNamed, installCodesScreen } from './codes-screen.ts'
import { installCorrectValue } from './correct-value.ts'
import { installEditSpec } from './edit-spec.ts'
import { installSetUpTab } from './set-up-tab.ts'
import { installSpecDetail, specDetail } from './spec-detail.ts'
import { specList } from './spec-list.ts'
import { installSpecReports } from './spec-reports.ts'
import { currentSpecs, openSpec, showSpec, specView } from './spec-state.ts'
import { uploadSpecs } from './upload-specs.ts'

export function installSpecs(): void {
  EXT.lists.specs = {
    ofProject: 'client specification',
    always: {
      meta: { docNo: '', rev: '', title: '', date: '' },
      uploaded: '',
      pages: 0,
      sections: [],
      reqs: [],
      values: {
        codes: [{ key: '' }],
        nde: [{ lineClass: '', joints: '', service: '', method: '', words: '', text: '' }],
        ndeExcl: [{ lineClass: '', text: '' }],
        certs: [],
        notices: [],
        holdPoints: [],
        hydro: {},
        at: {},
      },
    },
  }
  EXT.views.specs = {
    // One screen serves both as list and as detail: the open specification decides which is drawn.
    // That is why going back needs no change of screen, only the clearing of the id.
    draw: () => {
      const spec = openSpec()
      return spec ? specDetail(spec) : specList()
    },
    label: 'Client specs',
    icon: 'specs',
    section: 'Quality management',
    place: 10,
    back: 'spec-back',
  }
  command({
    name: 'spec-upload',
    label: 'Upload a client spec',
    icon: 'specs',
    place: 60,
    screen: 'specs',
    // Called without arguments on purpose: uploadSpecs can also take documents that are already
    // read, as below, and must not mistake what a command hands over for them.
    run: () => uploadSpecs(),
  })
  documentKinds.spec = {
    name: 'client specification',
    screen: 'specs',
    title: 'Upload client specification',
    // The files are read side by side, and Promise.all keeps the results in the order of the
    // documents. If one read fails, the whole call fails and uploadSpecs is not reached for the
    // others either.
    take: async documents =>
      uploadSpecs(await Promise.all(documents.map(({ file, stored }) => askHost('specs:read', { file, stored })))),
  }
  EXT.firstSteps.push({
    place: 30,
    title: 'Load the client spec',
    text: 'Requirements are read out with clause and page.',
    screen: 'specs',
    isDone: () => hasReal(db.specs),
  })
  EXT.actions['spec-open'] = ({ dataset }) => {
    // Looks only among what mine answers, so an id that is no longer in that list opens nothing.
    const spec = mine('specs').find(({ id }) => id === dataset.id)
    if (!spec) return
    showSpec(spec)
    drawFromTop()
  }
  EXT.actions['spec-back'] = () => {
    specView.id = undefined
    render()
  }
  // Added as a function, so that project and specifications are fetched anew at each check instead
  // of being fixed at start-up.
  EXT.flags.push(() => specFlags(currentSpecs(), proj()))
  // Puts the client's test requirement on top of what the earlier rule answers. Where that rule
  // answers nothing for a pack, nothing is passed on: a specification changes a requirement here
  // but does not create one.
  packReq.extend(next => pack => {
    const required = next(pack)
    return required && withClientTest(required, pack, currentSpecs())
  })
  installSpecDetail()
  installSetUpTab()
  installChecklistTab()
  installEditSpec()
  installCorrectValue()
  installSpecReports()
  installCodes()
}

function installCodes(): void {
  // Checks that a project already has stay as they are; only a missing member is filled in.
  EXT.projects.push(project => {
    project.codeChecks ??= {}
  })
  EXT.ensure.push(({ projects, specs, codeLibEdits }) => {
    for (const project of projects) {
      // An array counts as decided even when it is empty, so a project whose last code was taken
      // away does not get codes back from its specifications. While no code is named the member
      // stays unset, and the next run tries again.
      if (Array.isArray(project.governingCodes)) continue
      const named = codesNamed(library(codeLibEdits), project, ofProject(specs, project.id))
      // A new project has neither plan nor specification yet: the first that names codes decides.
      if (named.length > 0) project.governingCodes = named
    }
  })
  EXT.demo.push(project => {
    // Set outright, from the project alone and with no specifications. Even an empty result is
    // stored here, which the step above then takes as decided.
    project.governingCodes = codesNamed(library(db.codeLibEdits), project, [])
    // Fills an empty service as well as a missing one, and leaves a service that is already given.
    for (const rule of project.settings.lineClasses ?? []) rule.service ||= 'Normal'
  })
  EXT.flags.push(codeFindings)
  installCodesScreen()
  installCodesChecklist()
  installCodesLibrary()
}
