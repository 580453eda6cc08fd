/*
 * Keeps a copy of the school's current newsletter under a title, so that later changes to
 * `announce` leave the archived text alone. Signed-in users who may not look it up get an empty
 * publication, not an error.
 */
import { Newsletters } from '../../contract/setup/kinds.ts'
import { type Handlers, only, signedIn, wrong } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'

export const methods: Handlers = {
  newsArch: only(['admin'])(({ store, school }, title) => {
    const { _id: schoolID, announce: content } = school()
    // Trimming comes before the check, so a title of blanks is refused.
    const desc = title.trim()
    if (!desc) throw wrong('You need to write something!')
    if (!content) throw wrong('There is no newsletter to archive.')
    store.put(Newsletters, { schoolID, desc, content, createdDt: new Date() })
  }),
}

export const publications: Publishers = {
  newsArch: signedIn(context => (context.is(['admin']) || finds(context, 'newsletter') ? [records(Newsletters)] : [])),
}

export const rules = [rule(Newsletters, { read: 'signedIn', remove: ['admin'] })]
