// What is still to do with the project's specifications, and where it falls short of them.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { conflicts } from './conflicts.ts'
import { isVerified } from './new-spec.ts'
import type { ProjectToSetUp } from './project-setup.ts'
import type { SpecRecord } from './records.ts'
import { specTag } from './spec-tag.ts'

/**
 * Flags come specification by specification, and within each in a fixed order: not yet applied,
 * conflicts, failed requirements, then the count of open ones.
 */
export function specFlags(specs: readonly SpecRecord[], project: ProjectToSetUp): QcFlag[] {
  const found = specs.flatMap((spec): Pick<QcFlag, 'severity' | 'message'>[] => {
    const tag = specTag(spec)
    // Counted once for the whole specification, so 40 open requirements give one flag, not 40; at
    // zero the flag is left out.
    const open = spec.reqs.filter(req => !isVerified(req)).length
    return [
      ...(spec.applied
        ? []
        : [
            {
              severity: 'medium',
              message: `Client spec ${tag} has not been applied to the project's quality program`,
            } as const,
          ]),
      ...conflicts(spec, project),
      ...spec.reqs
        .filter(({ status }) => status === 'Not compliant')
        .map(({ clause, text, note }) => {
          // An empty note adds neither the dash nor a blank.
          const message = `Not compliant with ${tag} §${clause}: ${text}${note && ` — ${note}`}`
          return { severity: 'high', message } as const
        }),
      ...(open
        ? [
            {
              severity: 'info',
              message: `${open} of ${spec.reqs.length} requirements in ${tag} not yet verified by an inspector`,
            } as const,
          ]
        : []),
    ]
  })
  // Category and view are set here for all flags, including those from `conflicts`, and would
  // replace any that a flag already had.
  return found.map(flag => ({ ...flag, category: 'Client spec', view: 'specs' }))
}
