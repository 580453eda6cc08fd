import { Students } from '../../contract/people/kinds.ts'
import type { ContactSchema } from '../../contract/people/student.ts'
import { newId, type Records } from '../core/records/records.ts'

/** People keep their ids for as long as they are on the list. Whoever is new there gets one. */
export function identified(contacts: readonly ContactSchema[] | undefined, before: readonly ContactSchema[] = []) {
  const known = new Set(before.map(each => each._id))
  return contacts?.map(each => (each._id && known.delete(each._id) ? each : { ...each, _id: newId() }))
}

/** For contacts that were stored without an id. */
export function daily(store: Records) {
  for (const { _id, contact } of store.find(Students))
    if (contact?.some(each => !each._id))
      store.withoutRules.update(Students, _id, { set: { contact: identified(contact, contact) } })
}
