// A database as it leaves this computer: which project was open here is nobody else's matter.
import type { WrittenJson } from '../../../base/desktop/common/bridge.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { writeJson } from '../../../base/kernel/window/written-json.ts'

export function written({ currentProjectId: _, ...data }: Database): WrittenJson {
  const json: WrittenJson = []
  atOnce(writeJson(data, json))
  return json
}
