import { management } from '../../../contract/access.ts'
import { type Day, today } from '../../../contract/days.ts'
import { IdTags, SwipeDays } from '../../../contract/people/kinds.ts'
import { cacheOf, type PersonKind } from '../../../contract/people/person.ts'
import type { IdTag } from '../../../contract/people/tags.ts'
import { eachForItself } from '../../classes/members/membership.ts'
import type { Records } from '../../core/records/records.ts'
import { type Handlers, managers, wrong } from '../../core/rights/access.ts'
import { rule } from '../../core/rights/rules.ts'
import { type Publishers, records } from '../../core/wire/live.ts'
import { giveSwipes, takeSwipes } from './swipes.ts'

/** A student or an employee, as far as tags are concerned. */
export interface Holder extends Pick<IdTag, 'schoolId' | 'rtype' | 'id' | 'idName'> {
  /** What the school knows the person by. */
  code: string
}

type Asked = { _id?: string; schoolID?: string; status?: boolean }

export const holdersIn = (store: Records, rtype: PersonKind, asked: Asked): Holder[] =>
  store.find(cacheOf[rtype], asked).map(person => {
    const [code, idName = ''] =
      'teacherID' in person ? [person.teacherID, person.teacherName] : [person.studentID, person.studentName]
    return { schoolId: person.schoolID!, rtype, id: person._id, idName, code }
  })

type Bearer = Pick<IdTag, 'id' | 'rtype'>

/** The tag that somebody holds, or else the next. */
export const activeTagOf = (store: Records, { id, rtype }: Bearer) =>
  store.first(IdTags, { id, rtype, active: 'Y' }, { sort: { sDt: 1 } })

/** A person has one tag at a time, and a tag one holder. */
export function bindTag(store: Records, { code, ...holder }: Holder, macId: string, sDt: Day, upDt = new Date()) {
  if (!macId.trim() || macId.includes('|')) throw wrong('This can’t be the id of a tag.')
  const { id, rtype, schoolId } = holder
  const taken = [
    ...store.find(IdTags, { id, rtype, active: 'Y' }),
    ...store.find(IdTags, { schoolId, macId: { $alike: macId }, active: 'Y' }),
  ].find(({ eDt }) => !eDt || eDt >= sDt)
  if (taken) throw wrong(`${taken.idName} holds tag ${taken.macId}. Close it first.`)
  const _id = `${id}-${rtype}-${upDt.getTime()}-${store.count(IdTags, { id })}`
  const tag = store.put(IdTags, { _id, ...holder, macId, sDt, active: 'Y', upDt })
  giveSwipes(store, tag)
  nameTag(store, holder)
  return tag
}

/** Notes the last day of a tag. Until that has passed, the tag stays in use; today's date ends it at once. */
export function closeTag(store: Records, { _id, sDt, active, ...holder }: IdTag, on: Day, upDt = new Date()) {
  if (active !== 'Y') throw wrong('This tag is closed already.')
  const eDt = on < sDt ? sDt : on
  store.update(IdTags, _id, { set: { active: eDt > today() ? 'Y' : 'N', eDt, upDt } })
  nameTag(store, holder)
}

/** Bound by a slip, it was never this person's, and what it has been seen doing was somebody else. */
export function unbindTag(store: Records, tag: IdTag) {
  takeSwipes(store, tag)
  store.remove(IdTags, tag._id)
  nameTag(store, tag)
}

/** The record of a person names the tag that is in use today. */
function nameTag(store: Records, holder: Bearer) {
  const [cache, tag] = [cacheOf[holder.rtype], activeTagOf(store, holder)]
  const tagId = tag && tag.sDt <= today() ? tag.macId : undefined
  const person = store.get(cache, holder.id)
  if (person && person.tagId !== tagId)
    store.update(cache, holder.id, tagId ? { set: { tagId } } : { unset: ['tagId'] })
}

/** First and last days that were noted in advance come by themselves. */
export function daily(store: Records) {
  eachForItself(store, store.find(IdTags, { active: 'Y' }), tag => {
    if (tag.eDt && tag.eDt < today()) store.update(IdTags, tag._id, { set: { active: 'N' } })
    nameTag(store, tag)
  })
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

  disableTag: managers(({ store }, _school, tagId, on, meant) => {
    const tag = store.need(IdTags, tagId)
    if (meant === 'slip') unbindTag(store, tag)
    else closeTag(store, tag, on)
  }),
}

export const publications: Publishers = {
  getTag: managers((_, id, rtype) => [records(IdTags, { id, rtype })]),
}

/** The number of a deleted record may be given again: its tags and swipes mustn't pass to the next person. */
export function removeTags(store: Records, rtype: PersonKind, id: string) {
  for (const kind of [IdTags, SwipeDays]) for (const { _id } of store.find(kind, { id, rtype })) store.remove(kind, _id)
}

export const rules = [rule(IdTags, { read: management })]
