// Answers what assistants ask of the data, as the host passes it on.
import type { Project } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { answer } from '../../../base/kernel/window/host.ts'
import type { Connection, ListedTool, ToolResult } from '../common/channels.ts'
import { DRAFT_TOOLS } from './draft-tools.ts'
import { PROJECT_TOOLS } from './project-tools.ts'
import { REGISTER_TOOLS } from './register-tools.ts'
import { type Given, refused, type Tool } from './tools.ts'
import { WELD_TOOLS } from './weld-tools.ts'

/**
 * One list serves both channels, so a tool that `ai:list` shows is one that `ai:call` can find.
 * The lookup takes the first tool with the name, so names must differ across the four groups.
 */
const AI_TOOLS: readonly Tool[] = [...PROJECT_TOOLS, ...WELD_TOOLS, ...REGISTER_TOOLS, ...DRAFT_TOOLS]

const listed = ({ name, kind, title, description, takes = {}, needs }: Tool): ListedTool => ({
  ...{ name, title, description, kind },
  inputSchema: { type: 'object', properties: takes, ...(needs && { required: needs }) },
  annotations: { readOnlyHint: kind === 'read' },
})

function call(name: string, given: Record<string, unknown>, caller: Connection): ToolResult {
  const tool = AI_TOOLS.find(one => one.name === name)
  if (!tool) return refused(`Unknown tool ${name}`)
  // `ai:list` gives the same tools whoever asks, so the right to draft has to be checked on the
  // call itself. A viewer is refused even with a key that can draft.
  if (tool.kind === 'draft' && (!caller.canDraft || caller.role === 'viewer'))
    return refused('This access key may read only. Ask the QC manager for a key that can draft.')
  const texts = asTexts(given)
  // A blank project was dropped by `asTexts`, so it arrives here as undefined and stands for the
  // open project.
  const [project, ...others] = projectsNamed(texts.project)
  if (!project) return refused(`No project matches "${texts.project}".`)
  if (others.length > 0) {
    const names = [project, ...others].map(({ name }) => `"${name}"`).join(', ')
    return refused(`"${texts.project}" may be any of these projects: ${names}. Give the whole name, or the id.`)
  }
  // A throw inside a tool becomes a refusal with its message, so the assistant still gets an
  // answer, and the error is reported here too.
  try {
    return tool.run(texts, project, caller)
  } catch (failure) {
    reportError(failure)
    return refused(`Tolvex could not answer: ${(failure as Error).message}`)
  }
}

/** Assistants send an empty text for an argument that they don't use. */
const asTexts = (given: Record<string, unknown>): Given =>
  Object.fromEntries(
    Object.entries(given)
      .map(([name, value]) => [name, String(value ?? '').trim()] as const)
      .filter(([, value]) => value),
  )

/** The open one, unless others are named: by their id, their name, or a part of it. "Unit 2" is no part of "Unit 21". */
function projectsNamed(wanted?: string): Project[] {
  if (!wanted) return [proj()]
  const { projects } = db
  // The digit guards look at both neighbours: "22" is found in "Unit 22 piping", but "Unit 2" is
  // not, as another 2 follows. Escaping makes dots and brackets in a name match as themselves.
  const part = new RegExp(`(?<!\\d)${RegExp.escape(nameKey(wanted))}(?!\\d)`)
  const ways: ((project: Project) => boolean)[] = [
    ({ id }) => id === wanted,
    ({ name }) => nameKey(name) === nameKey(wanted),
    ({ name }) => part.test(nameKey(name)),
  ]
  // The first way that finds anything decides, and the later ones are ignored. A project whose
  // whole name is given is thus not made ambiguous by longer names that contain it.
  return ways.map(isNamed => projects.filter(isNamed)).find(found => found.length > 0) ?? []
}

export function installAnswers(): void {
  answer('ai:list', () => AI_TOOLS.map(listed))
  answer('ai:call', call)
}
