// How long the QC checks take, measured where they run: in the page of a window.
import { build } from 'esbuild'
import type { Page } from 'puppeteer-core'
import type { evaluate } from '../app/src/features/welding/common/evaluate.ts'
import type { generatedProject } from './generated-project.ts'

interface Rules {
  evaluate: typeof evaluate
  generatedProject: typeof generatedProject
}

/** Milliseconds, each the best of several runs: other programs can only make a run longer. */
interface RuleTimes {
  /** A full check of all the welds. */
  check: number
  /** The same for a tenth of them. */
  tenth: number
}

export async function ruleTimes(page: Page, welds: number): Promise<RuleTimes> {
  const contents = `
    export { evaluate } from '../app/src/features/welding/common/evaluate.ts'
    export { generatedProject } from './generated-project.ts'`
  const { outputFiles } = await build({
    stdin: { contents, resolveDir: import.meta.dirname },
    bundle: true,
    format: 'iife',
    globalName: 'rules',
    write: false,
  })
  await page.evaluate(outputFiles[0]!.text)
  return page.evaluate(measure, welds)
}

/** Runs in the page. */
function measure(welds: number): RuleTimes {
  const { evaluate, generatedProject } = (globalThis as unknown as { rules: Rules }).rules
  const [small, large] = [welds / 10, welds].map(count => JSON.parse(JSON.stringify(generatedProject(count))))
  const best = (work: () => unknown) => {
    const times = Array.from({ length: 15 }, () => {
      const started = performance.now()
      work()
      return performance.now() - started
    })
    return Math.min(...times)
  }
  const check = best(() => evaluate(large, large.currentProjectId))
  const tenth = best(() => evaluate(small, small.currentProjectId))
  return { check, tenth }
}
