import { management } from '../../../contract/access.ts'
import { addDays, today } from '../../../contract/days.ts'
import { isSameId } from '../../../contract/ids.ts'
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
import { activeTagOf, bindTag, closeTag, type Holder, holdersIn } from './tags.ts'

/** Everybody stands in the sheet, with the tag that they hold or with room for one. */
const tagsOf = (rtype: PersonKind): Sheet<Row<'studentTags'>> => ({
  who: management,
  load(context, row) {
    const { _id } = (rtype === 'Student' ? studentNumbered : employeeNumbered)(context, row.holder, row.name)
    const [holder] = holdersIn(context.store, rtype, { _id })
    loadTag(context.store, holder!, row)
  },
  rows: ({ store }) =>
    holdersIn(store, rtype, { status: true }).map(holder => {
      const tag = activeTagOf(store, holder)
      return { holder: holder.code, name: holder.idName, tagId: tag?.macId, active: tag?.active, from: tag?.sDt }
    }),
})

/** Any row gives a first tag. It takes a "U" to change, replace or close the one that somebody holds. */
function loadTag(store: Records, holder: Holder, { action, to, ...row }: Row<'studentTags'>) {
  const tagId = unemptied(row.tagId, 'Tag Id')
  const from = unemptied(row.from, 'Date From')
  const active = unemptied(row.active, 'Active')
  assertPeriod(from ?? '', to ?? '')
  const held = activeTagOf(store, holder)
  if (!tagId && (from || to || (action && held))) throw wrong('Tag Id is missing.')
  if (!tagId) return
  const isHeld = !!held && isSameId(held.macId, tagId)
  const closes = !!to || active === 'N'
  const stays = isHeld && to === null && !!held.eDt
  if (isHeld && !closes && !stays && (!from || from === held.sDt)) return
  if (closes && !isHeld)
    return void found(store.first(IdTags, { id: holder.id, macId: { $alike: tagId } }), `tag ${tagId} to close`)
  if (held && !action) throw wrong(`${holder.idName} holds tag ${held.macId}. Mark the row with U to change that.`)

  if (isHeld && closes) return closeTag(store, held, to || today())
  if (isHeld)
    return void store.update(IdTags, held._id, {
      set: { sDt: from ?? held.sDt, upDt: new Date() },
      ...(stays && { unset: ['eDt'] }),
    })
  if (held) closeTag(store, held, !from || from <= today() ? from || today() : addDays(from, -1))
  bindTag(store, holder, tagId, from || today())
}

export const sheets: Sheets = { studentTags: tagsOf('Student'), staffTags: tagsOf('Staff') }
