// What a year's work of ten people costs whoever opens their data.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readdirSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Database } from '../app/src/base/kernel/common/records.ts'
import { yearOldTeam } from './year-old-team.ts'

interface Cost {
  /** In milliseconds of the processor. */
  time: number
  /** In megabytes, as what follows. */
  memory: number
  disk: number
}

const RUNS = 3

/** The best of several runs. `wait` is how long the host answers nobody while it tidies up. */
export async function teamTimes(data: Database): Promise<{ team: Cost; alone: Cost; wait: number }> {
  const place = mkdtempSync(join(tmpdir(), 'year-'))
  try {
    const { dir, home, alone } = await yearOldTeam(data, place)
    const disk = { team: megabytesIn(dir), alone: megabytesIn(alone) }
    const runs = Array.from({ length: RUNS }, (_, run) => ({
      alone: openData('alone', alone, 0),
      team: openData('team', home, 3 * (run + 1)),
    }))
    const best = (kind: 'alone' | 'team', what: 'time' | 'memory' | 'wait') =>
      Math.min(...runs.map(run => run[kind][what]))
    const cost = (kind: 'alone' | 'team') => ({
      time: best(kind, 'time'),
      memory: best(kind, 'memory'),
      disk: disk[kind],
    })
    return { team: cost('team'), alone: cost('alone'), wait: best('team', 'wait') }
  } finally {
    rmSync(place, { recursive: true })
  }
}

function openData(kind: string, folder: string, days: number): { time: number; memory: number; wait: number } {
  const script = join(import.meta.dirname, 'open-data.ts')
  return JSON.parse(
    execFileSync(process.execPath, ['--expose-gc', script, kind, folder, String(days)], { encoding: 'utf8' }),
  )
}

const megabytesIn = (folder: string): number =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map(name => statSync(join(folder, name)))
    .reduce((sum, file) => sum + (file.isFile() ? file.size / 1e6 : 0), 0)
