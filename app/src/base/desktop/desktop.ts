// What the host asks of the computer it runs on. Tests hand it one with scripted answers.
import type { AppWindow, WindowOptions } from './app-window.ts'
import type { KeyStore } from './key-store.ts'

export interface FileType {
  /** "QC backup" */
  name: string
  /** Without the dot; none means any file. */
  extensions: string[]
}

export interface Desktop {
  /** The chosen paths; none when the user cancels. */
  openFiles(dialog: { title: string; type: FileType; several?: boolean }): Promise<string[]>
  /** Asks before a file that exists is chosen. Null when the user cancels, as for a folder. */
  saveFile(dialog: { title: string; name: string; type: FileType }): Promise<string | null>
  chooseFolder(dialog: { title: string }): Promise<string | null>
  /** Opens a file, a folder or an address with the program that the user set for it. */
  open(target: string): void
  /** Shows the file selected in the system's file manager. */
  showInFolder(file: string): void
  /** Starts a program that lives on when the app ends. Fails when it does not run. */
  startProgram(file: string, options: readonly string[]): Promise<void>
  /** Ends the app. Each window saves first, and its user may keep it open. */
  quit(): void
  keys: KeyStore
  /** Shows another page of the app in a window of its own, beside the main one. */
  openWindow(window: WindowOptions): Promise<AppWindow>
}
