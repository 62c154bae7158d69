import { memoData } from '../../../base/kernel/window/flags.ts'
import { weldsInOrder } from '../../welding/window/weld-list.ts'
import { weldsByHeat } from '../common/weld-heats.ts'

/** The open project's welds under each heat that they have. */
export const weldsOfHeats = () => memoData('welds by heat', () => weldsByHeat(weldsInOrder()))
