// What the main window asks of the host. A failed request rejects with a sentence for the user.
import type { QcChannels, QcNotices, QcQuestions } from '../../../channels.ts'
import { connect } from '../../page/bridge.ts'

/**
 * The three type arguments vanish when the program runs; they let the type checker match channel
 * names and payloads with the shared channel types.
 */
const bridge = connect<QcChannels, QcNotices, QcQuestions>()
/**
 * These functions are called without the object they come from, so they cannot rely on `this`.
 */
const { request, requestWritten } = bridge

/** Notices and questions of the host. */
export const { onNotice, answer } = bridge

/**
 * The whole table is built once, when the module is first imported. The key is the name the window
 * uses and the string names the channel, and the two may differ: `savedElsewhere` asks 'db:other'.
 * A key can be renamed within the window, but a string must stay one of `QcChannels`. `save` and
 * `keep` use `requestWritten`, because the database goes to them as JSON that is already written,
 * the `WrittenJson` that saving.ts builds.
 */
export const qc = {
  load: request('db:load'),
  save: requestWritten('db:save'),
  damaged: request('db:damaged'),
  copy: request('db:copy'),
  savedElsewhere: request('db:other'),
  replaceOther: request('db:replace-other'),
  keep: requestWritten('db:keep'),
  dbLocation: request('db:location'),
  revealDb: request('db:reveal'),
  saveBackup: request('backup:save'),
  openBackup: request('backup:open'),
  version: request('app:version'),
  openWeb: request('open:web'),
  openDoc: request('doc:open'),
  revealDoc: request('doc:reveal'),
  attachFile: request('doc:attach'),
  reportPdf: request('report:pdf'),
  turnoverPdf: request('turnover:build'),
  exportXlsx: request('export:xlsx'),
  saveText: request('file:saveText'),
  pickDocuments: request('documents:pick'),
  readDocument: request('documents:read'),
  readIsometrics: request('iso:read'),
  readCertificates: request('materials:certificates'),
  pickSpecs: request('specs:pick'),
  readSpec: request('specs:read'),
  parseSpec: request('specs:parse'),
  saveLibrary: request('library:save'),
  openLibrary: request('library:open'),
  issueItp: request('itp:issue'),
  openMarkup: request('itp:markup'),
  draftMail: request('mail:draft'),
  readMails: request('mail:read'),
  pickMails: request('mail:pick'),
  pickAttachments: request('mail:attach-pick'),
  teamStatus: request('team:status'),
  teamLoad: request('team:load'),
  teamSave: request('team:save'),
  teamNews: request('team:news'),
  teamCreate: request('team:create'),
  teamJoin: request('team:join'),
  teamCompact: request('team:compact'),
  teamRename: request('team:rename'),
  teamLeave: request('team:leave'),
  revealTeam: request('team:reveal'),
}
