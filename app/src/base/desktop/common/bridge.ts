// How a table of channels becomes typed calls on both sides of the bridge.
// A table is an interface whose members are functions: what is asked, and what is answered.

export type Payload<Channel> = Channel extends (...payload: infer P) => unknown ? P : never
export type Answer<Channel> = Channel extends (...payload: never) => infer A ? A : never

/** JSON in UTF-8, in pieces. */
export type WrittenJson = Uint8Array<ArrayBuffer>[]

/** The type of an answer that is no JSON: a handler can give bytes, which reach the window as they are. */
export const BYTES = 'application/octet-stream'

/** One handler for each channel: a missing one, a wrong payload or answer does not compile. */
export type Handlers<Channels> = {
  [Name in keyof Channels]: (
    ...payload: Payload<Channels[Name]>
  ) => Answer<Channels[Name]> | Promise<Answer<Channels[Name]>>
}

/** What the event stream carries to a window. */
export type Message = { notice: string; payload: unknown[] } | { question: string; id: number; payload: unknown[] }

/** A window, as the host speaks to it. */
export interface Hearer<Notices, Questions> {
  notify<Name extends keyof Notices & string>(notice: Name, ...payload: Payload<Notices[Name]>): void
  /** False once the page is gone, or when it never came to listen. */
  isHeard(): boolean
  /** Fails when the page cannot answer, or is gone. */
  ask<Name extends keyof Questions & string>(
    question: Name,
    ...payload: Payload<Questions[Name]>
  ): Promise<Answer<Questions[Name]>>
}

/** What the host asks: the page of every window answers. */
export interface ClosingQuestions {
  /** Before the window closes: write what is not saved yet; false when that failed. */
  'save-now': () => boolean
  /** Whether something was typed and not saved yet, or dropped and not reviewed. */
  'has-drafts': () => boolean
  /** One of both: whether the user closes the window all the same. */
  'close-unsaved': () => boolean
}
