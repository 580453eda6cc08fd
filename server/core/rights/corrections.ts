import { plainText } from '../../../contract/markup.ts'
import { notify } from '../outgoing/notify.ts'
import type { Context } from './access.ts'
import { signatureOf } from './writer.ts'

interface Text {
  schoolId: string | undefined
  /** The account of its writer. */
  writer: string | undefined
  /** Like the values of a `rich` field. */
  was: string | undefined
  is: string | undefined
}

/** What somebody else makes of a text is still read under its writer's name, who is told what it was. */
export function tellWriter({ everything: store, asker }: Context, { schoolId, writer, was, is }: Text) {
  if (!asker.userId || !schoolId || !writer || writer === asker.userId || !was || was === is) return
  const text = `${signatureOf(store, asker.userId)} has changed what you wrote: “${plainText(was)}”`
  notify(store, [writer], { schoolId, text })
}
