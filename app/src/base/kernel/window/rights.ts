// What this user may see and change. Who shares with nobody may do everything.
import { extendable } from '../../page/extendable.ts'
import type { Role } from '../common/roles.ts'

/** This member's part in the team. */
export const myRole = extendable((): Role => 'manager')

/** Why a change of a list would not be saved, in a sentence; empty when it would. */
export const whyNotSaved = extendable((_list: string): string => '')

/** Whether the user's role may change a list. What the app derives by itself is left to those who may. */
export const mayWrite = extendable((_list: string): boolean => true)
