import { management } from '../../../contract/access.ts'
import { addDays, today } from '../../../contract/days.ts'
import { isSameId } from '../../../contract/ids.ts'
import { meanings } from '../../../contract/meant.ts'
import { IdTags } from '../../../contract/people/kinds.ts'
import type { PersonKind } from '../../../contract/people/person.ts'
import type { Records } from '../../core/records/records.ts'
import { assertPeriod, wrong } from '../../core/rights/access.ts'
import {
  employeeNumbered,
  found,
  type Row,
  type Sheet,
  type Sheets,
  studentNumbered,
  unemptied,
} from '../../sheets/sheets.ts'
import { activeTagOf, bindTag, closeTag, type Holder, holdersIn, unbindTag } from './tags.ts'

/** Everybody stands in the sheet, with the tag that they hold or with room for one. */
const tagsOf = (rtype: PersonKind): Sheet<Row<'studentTags'>> => ({
  who: management,
  load(context, row, { rows, was, meant }) {
    const { _id } = (rtype === 'Student' ? studentNumbered : employeeNumbered)(context, row.holder, row.name)
    const [holder] = holdersIn(context.store, rtype, { _id })
    const why = meant(activeTagOf(context.store, holder!) && meanings.tag)
    if (why === 'slip') loadTag(context.store, holder!, { ...row, from: row.from ?? was?.from }, rows)
    else loadTag(context.store, holder!, row)
  },
  rows: ({ store }) =>
    holdersIn(store, rtype, { status: true }).map(holder => {
      const tag = activeTagOf(store, holder)
      return { holder: holder.code, name: holder.idName, tagId: tag?.macId, active: tag?.active, from: tag?.sDt }
    }),
})

type TagRow = Row<'studentTags'>

/** Tags that were handed out a row off go round: whoever holds this one by a slip gets another by a row of his own. */
function freeTag(store: Records, { rtype, schoolId }: Holder, tagId: string, rows: readonly TagRow[]) {
  const tag = store.first(IdTags, { schoolId, rtype, active: 'Y', macId: { $alike: tagId } })
  const code = tag && holdersIn(store, rtype, { _id: tag.id })[0]?.code
  const next = rows.find(row => code && isSameId(row.holder, code))?.tagId
  if (tag && next && !isSameId(next, tagId)) unbindTag(store, tag)
}

/**
 * Any row gives a first tag. It takes a "U" to change, replace or close the one that somebody holds; `slips` are all rows where
 * those were given to the wrong people.
 */
function loadTag(store: Records, holder: Holder, { action, to, ...row }: TagRow, slips?: readonly TagRow[]) {
  const held = activeTagOf(store, holder)
  const tagId = unemptied(row.tagId, 'Tag Id') ?? held?.macId
  const from = unemptied(row.from, 'Date From')
  const active = unemptied(row.active, 'Active')
  assertPeriod(from ?? '', to ?? '')
  if (!tagId && (from || to)) throw wrong('Tag Id is missing.')
  if (!tagId) return
  const isHeld = !!held && isSameId(held.macId, tagId)
  const closes = !!to || active === 'N'
  const stays = isHeld && to === null && !!held.eDt
  if (isHeld && !closes && !stays && (!from || from === held.sDt)) return
  if (closes && !isHeld)
    return void found(store.first(IdTags, { id: holder.id, macId: { $alike: tagId } }), `tag ${tagId} to close`)
  if (held && !action) throw wrong(`${holder.idName} holds tag ${held.macId}. Mark the row with U to change that.`)

  if (isHeld && closes) return slips && !to ? unbindTag(store, held) : closeTag(store, held, to || today())
  if (isHeld)
    return void store.update(IdTags, held._id, {
      set: { sDt: from ?? held.sDt, upDt: new Date() },
      ...(stays && { unset: ['eDt'] }),
    })
  if (slips) freeTag(store, holder, tagId, slips)
  if (held && slips) unbindTag(store, held)
  else if (held) closeTag(store, held, !from || from <= today() ? from || today() : addDays(from, -1))
  bindTag(store, holder, tagId, from || (slips && held?.sDt) || today())
}

export const sheets: Sheets = { studentTags: tagsOf('Student'), staffTags: tagsOf('Staff') }
