import { management } from '../../../contract/access.ts'
import type { Day } from '../../../contract/days.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import { cacheOf, type PersonKind } from '../../../contract/people/person.ts'
import { type IdTag, IdTags, SwipeDays } from '../../../contract/people/tags.ts'
import type { Records } from '../../core/records/store.ts'
import { type Handlers, managers, wrong } from '../../core/rights/access.ts'
import { rule } from '../../core/rights/rules.ts'
import { type Publishers, records } from '../../core/wire/live.ts'

/** A student or an employee, as far as tags are concerned. */
export interface Holder extends Pick<IdTag, 'schoolId' | 'rtype' | 'id' | 'idName'> {
  /** What the school knows the person by. */
  code: string
}

export const holdersIn = (
  store: Records,
  rtype: PersonKind,
  selector: { _id?: string; schoolID?: string; status?: boolean },
): Holder[] =>
  rtype === 'Student'
    ? store.find(Students, selector).map(({ _id, schoolID, studentID, studentName = '' }) => ({
        schoolId: schoolID,
        rtype,
        id: _id,
        idName: studentName,
        code: studentID,
      }))
    : store.find(Employees, selector).map(({ _id, schoolID, teacherID, teacherName }) => ({
        schoolId: schoolID!,
        rtype,
        id: _id,
        idName: teacherName,
        code: teacherID,
      }))

export const activeTagOf = (store: Records, { id, rtype }: Pick<IdTag, 'id' | 'rtype'>) =>
  store.first(IdTags, { id, rtype, active: 'Y' })

/** A person has one tag at a time, and a tag one holder. */
export function bindTag(store: Records, { code, ...holder }: Holder, macId: string, sDt: Day, upDt = new Date()) {
  if (!macId.trim() || macId.includes('|')) throw wrong('This can’t be the id of a tag.')
  const taken = activeTagOf(store, holder) ?? store.first(IdTags, { schoolId: holder.schoolId, macId, active: 'Y' })
  if (taken) throw wrong(`${taken.idName} holds tag ${taken.macId}. Close it first.`)
  store.update(cacheOf[holder.rtype], holder.id, { set: { tagId: macId } })
  const _id = `${holder.id}-${holder.rtype}-${upDt.getTime()}-${store.count(IdTags, { id: holder.id })}`
  return store.put(IdTags, { _id, ...holder, macId, sDt, active: 'Y', upDt })
}

export function closeTag(store: Records, { _id, rtype, id, sDt, active }: IdTag, on: Day, upDt = new Date()) {
  if (active !== 'Y') throw wrong('This tag is closed already.')
  store.update(IdTags, _id, { set: { active: 'N', eDt: on < sDt ? sDt : on, upDt } })
  if (store.get(cacheOf[rtype], id)) store.update(cacheOf[rtype], id, { unset: ['tagId'] })
}

export const methods: Handlers = {
  tagList: managers(({ store }, schoolId, rtype) =>
    store.find(IdTags, { schoolId, rtype }, { sort: { idName: 1, sDt: 1 } }),
  ),

  addTagToStudent: managers(({ store }, _school, _id, _name, macId, from, rtype) => {
    const [holder] = holdersIn(store, rtype, { _id })
    if (!holder) throw wrong('This record no longer exists.')
    bindTag(store, holder, macId, from)
  }),

  disableTag: managers(({ store }, _school, tagId, on) => closeTag(store, store.need(IdTags, tagId), on)),
}

export const publications: Publishers = {
  getTag: managers((_, id, rtype) => [records(IdTags, { id, rtype })]),
}

export function renameTags(store: Records, rtype: PersonKind, id: string, idName = '') {
  for (const tag of store.find(IdTags, { id, rtype }))
    if (tag.idName !== idName) store.update(IdTags, tag._id, { set: { idName } })
}

/** The number of a deleted record may be given again: its tags and swipes mustn't pass to the next person. */
export function removeTags(store: Records, rtype: PersonKind, id: string) {
  for (const kind of [IdTags, SwipeDays]) for (const { _id } of store.find(kind, { id, rtype })) store.remove(kind, _id)
}

export const rules = [rule(IdTags, { read: management })]
