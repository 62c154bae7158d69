// The builder reaches the weld log through the main window, which has it open.
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import type { BuilderChannels } from '../common/channels.ts'
import type { BuilderHost } from './builder.ts'

type WeldLogChannels = Pick<BuilderChannels, Extract<keyof BuilderChannels, `wm:qms:${string}`>>

export function weldLogHandlers({ main, log }: BuilderHost): Handlers<WeldLogChannels> {
  // Null stands for a closed window as well as for a question that failed; only the failure leaves
  // a line in the log.
  async function ifOpen<Answer>(what: string, asked: () => Promise<Answer>): Promise<Answer | null> {
    if (!main.isHeard()) return null
    try {
      // Awaited here, or a rejection would pass by the catch and reach the caller.
      return await asked()
    } catch (failure) {
      log(`${what} ${(failure as Error).message}`)
      return null
    }
  }
  return {
    'wm:qms:target': () => ifOpen('target', () => main.ask('weld-log:target')),
    'wm:qms:log': () => ifOpen('qms log', () => main.ask('weld-log:rows')),
    // A hand-off must not get lost quietly: a closed window throws, and a failure is logged and
    // passed on, where the questions above answer null.
    async 'wm:qms:send'(handOff) {
      if (!main.isHeard()) throw new Error('The Tolvex ZOD window is closed.')
      try {
        return await main.ask('weld-log:take', handOff)
      } catch (failure) {
        log(`send ${(failure as Error).stack}`)
        throw failure
      }
    },
  }
}
