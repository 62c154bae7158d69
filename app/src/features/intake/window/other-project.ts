// Every project has its weld 1 and its NCR-001: what belongs to another one would change those of the open project.
import { namesProject } from '../../../base/kernel/common/references.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { type Html, html } from '../../../base/page/html.ts'

/** Says so where the file's name or its titles name another project, and not the open one. */
export function otherProject(titles: readonly string[]): Html | false {
  const title = titles.join(' · ')
  const named = db.projects.find(({ name }) => namesProject(title, name))
  if (!named || namesProject(title, proj().name)) return false
  return html`<p class="problem">This file names “${named.name}”, and goes into “${proj().name}”.</p>`
}
