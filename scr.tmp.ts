/*
 * Prints how long five screens take to open on 20,000 welds, in two rounds, so first openings can
 * be compared with later ones.
 */
import { openApp } from './app/src/base/desktop/testing/open-app.ts'
import { generatedProject } from './tools/generated-project.ts'
import { screenTime } from './tools/window-times.ts'
const data: any = generatedProject(20000)
await using app = await openApp({ data })
for (let i = 0; i < 2; i++) for (const s of ['heat', 'turnover', 'mc', 'testpacks', 'lots']) console.log(s, Math.round(await screenTime(app.page, s)))
process.exit()
