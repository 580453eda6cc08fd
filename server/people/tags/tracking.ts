/*
 * Serves the administrators' page for tag tracking: what can be chosen there, where a tag was seen
 * on a day, and the list of holders for the provider. The choices and the list both begin with the
 * active people of one kind and ask for the tag of each. The choices come back as strings joined
 * by bars, while the list goes to the outbox as JSON.
 */
import { Employees, Students } from '../../../contract/people/kinds.ts'
import type { PersonKind } from '../../../contract/people/person.ts'
import type { PushOutcome } from '../../../contract/people/tags.ts'
import { Locations } from '../../../contract/setup/kinds.ts'
import { send } from '../../core/outgoing/outbox.ts'
import type { Records } from '../../core/records/records.ts'
import { admin, type Context, type Handlers, wrong } from '../../core/rights/access.ts'
import { liveAddressOf } from './provider.ts'
import { movementsOf } from './swipes.ts'
import { activeTagOf, type Holder, holdersIn } from './tags.ts'

/**
 * A bar inside a part becomes a slash, so the number of parts stays the same when the string is
 * split at its bars: "A|1" and "Ann" give "A/1|Ann".
 */
const packed = (...parts: string[]) => parts.map(part => part.replaceAll('|', '/')).join('|')

const choicesOf = (store: Records, rtype: PersonKind) =>
  holdersIn(store, rtype, { status: true }).map(holder => {
    // The tag may be one whose first day is still to come, since only its active mark is asked
    // for.
    const tag = activeTagOf(store, holder)
    // Somebody without a tag can still be chosen: the value then ends in an empty part, as in
    // "17|Ann|N|".
    return {
      label: `${holder.code} ${holder.idName}`,
      value: packed(holder.code, holder.idName, tag ? 'Y' : 'N', tag?.macId ?? ''),
    }
  })

/**
 * Students and employees keep their classes in different fields. A missing record or list gives no
 * groups.
 */
const groupsOf = (store: Records, { rtype, id }: Holder) =>
  (rtype === 'Student' ? store.get(Students, id)?.currClasses : store.get(Employees, id)?.clsList)?.map(
    each => each.cls,
  ) ?? []

/** The provider learns only of those who hold a tag. */
function push({ store, school }: Context, rtype: PersonKind): { res: PushOutcome } {
  // Without an address the push stops here, before anything is put into the outbox.
  const { tapi, tcode, tscode } = school()
  if (!tapi) throw wrong('The school has no "Tag Company API URL".')
  const all = holdersIn(store, rtype, { status: true }).map(holder => ({
    code: holder.code,
    name: holder.idName,
    macId: activeTagOf(store, holder)?.macId,
    groups: groupsOf(store, holder),
  }))
  const people = all.filter(each => each.macId)
  // The answer below tells who was put into this body, not whom the provider has accepted.
  send(store, { by: 'provider', to: tapi, body: JSON.stringify({ company: tcode, school: tscode, rtype, people }) })
  return {
    res: {
      resp: people.map(({ code, name, macId }) => `${code} ${name} sent with tag ${macId}`),
      errp: all.filter(each => !each.macId).map(({ code, name }) => `${code} ${name} has no active tag`),
    },
  }
}

/**
 * A location without a recvId is left out of the choices.
 */
export const methods: Handlers = {
  getDataTracking: admin(({ store, school }) => ({
    std: choicesOf(store, 'Student'),
    emp: choicesOf(store, 'Staff'),
    loc: store
      .find(Locations)
      .flatMap(({ code = '', desc, recvId }) => (recvId ? { label: desc, value: packed(code, desc, recvId) } : [])),
    turl: liveAddressOf(school()),
  })),
  tagTimeLine: admin(({ store }, school, _kind, macId, day) => ({ res: movementsOf(store, school, macId, day) })),
  tagStdUpd: admin(context => push(context, 'Student')),
  tagEmpUpd: admin(context => push(context, 'Staff')),
}
