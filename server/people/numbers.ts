import { isRecord } from '../../contract/change.ts'
import { type Cache, collections, type Doc } from '../../contract/collections.ts'
import { isId } from '../../contract/ids.ts'
import { schoolOf } from '../../contract/kinds.ts'
import { DeletedNumbers } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { isFrom } from '../../contract/sources.ts'
import type { Records } from '../core/records/records.ts'
import { Refused, refuseFor, wrong } from '../core/rights/access.ts'

/**
 * Records name a person by number, and outlast the person's own record: fees and attendance have to. Whoever was given
 * the number next would inherit them, so it is free again only when none is left.
 */

type People = 'Student' | 'Teacher'

/** The id for somebody new, unless there is an objection to the record. */
export function newRecordId(
  store: Records,
  of: People,
  schoolID: string,
  number: string,
  objection?: Record<string, string>,
) {
  if (!store.get(Schools, schoolID)) throw new Refused()
  refuseFor(objection)
  const id = `${schoolID}-${number}`
  if (!isId(id)) throw wrong('This can’t be an id.')
  for (const deleted of store.find(DeletedNumbers, { schoolID, of, number })) {
    if (isNamed(store, schoolID, of, number))
      throw wrong(`${number} was the ID of somebody deleted, of whom the school still has records. Choose another ID.`)
    store.remove(DeletedNumbers, deleted._id)
  }
  return id
}

/** Figures that are worked out anew from the other records. */
const derived: Cache[] = ['AdminDash']

/** Where records name a person by the bare number. In any other field "12" is a roll number, a class or a mark. */
const numbered: Record<People, RegExp> = {
  Student: /^((student|std)I[dD]|studentDId|msgStudent|typeIdStudent|parentOf|siblingIds)$/,
  Teacher:
    /^((teacher|staff)I[dD]|(employee|emp|creation|modi|t|nurse|dr)Id|\w+FIds?|(msg|m|t|w|th|f|s)Teacher|typeIdStaff|busDriver)$/,
}

/** A student and an employee may have one number. These words, on the way to it, tell whose it is. */
const words: Record<People, RegExp> = { Student: /student|std/i, Teacher: /teacher|staff|emp|mgr|ToDo|GPSCoord/i }

/** Looks into every field of every record, so that no feature has to remember to tell. It is seldom asked. */
function isNamed(store: Records, school: string, of: People, number: string) {
  const isOfOther = (way: string) => !words[of].test(way) && Object.values(words).some(word => word.test(way))
  const holdsName = (value: unknown, way: string, field = ''): boolean => {
    if (Array.isArray(value)) return value.some(each => holdsName(each, way, field))
    if (isRecord(value)) {
      const here = [way, value.rtype, value.personType].join(' ')
      return Object.entries(value).some(([name, each]) => holdsName(each, `${here} ${name}`, name))
    }
    return (value === `${school}-${number}` && !isOfOther(way)) || (value === number && numbered[of].test(field))
  }
  const counts = (cache: Cache, record: Doc) => schoolOf(cache, record) === school && !isFrom(DeletedNumbers, record)
  return (Object.keys(collections) as Cache[])
    .filter(cache => !derived.includes(cache))
    .some(cache => store.find(cache).some(record => counts(cache, record) && holdsName(record, cache)))
}

export const noteNumber = (store: Records, of: People, schoolID: string, number: string) =>
  store.put(DeletedNumbers, { schoolID, of, number })
