// All that the correspondence with the client adds to the window.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { installAddMails } from './add-mails.ts'
import { installAskWhere } from './ask-where.ts'
import { installClientMail } from './client-items.ts'
import { installCompose } from './compose.ts'
import { installLetters } from './letters.ts'
import { installMailScreen } from './mail-screen.ts'
import { installOurNames } from './our-names.ts'
import { installRateJob } from './rate-job.ts'
import { installThreadBlock } from './thread-block.ts'
import { threadFlags } from './threads.ts'

export function installMail(): void {
  // The name `mail` is that of the list in the database, `db.mail`, and `always` pairs fields of
  // its records with empty values.
  EXT.lists.mail = {
    ofProject: 'e-mail',
    always: { date: '', from: '', to: '', subject: '', text: '', attachments: [] },
  }
  EXT.flags.push(threadFlags)
  installAddMails()
  installLetters()
  installAskWhere()
  installThreadBlock()
  installCompose()
  // This registers the thread kind `client`, on which keys such as `client:r` rest, and adds the
  // thread to the client log.
  installClientMail()
  installOurNames()
  installMailScreen()
  installRateJob()
}
