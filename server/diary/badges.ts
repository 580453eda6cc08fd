/*
 * Sets who may read and write badges, and loads and lists them as sheets. A changed row for a
 * known code needs its sender to say what is meant; if it was a slip, whatever was already given
 * is corrected too, in appraisals, students' houses and employees' awards. These find the badge by
 * its code, which is why the code is fixed.
 */
import { staff } from '../../contract/access.ts'
import type { SchlBadge } from '../../contract/diary/badges.ts'
import { Appraisals, Badges, EmployeeAwards } from '../../contract/diary/kinds.ts'
import { meanings } from '../../contract/meant.ts'
import { Students } from '../../contract/people/kinds.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import type { Records } from '../core/records/records.ts'
import { rule } from '../core/rights/rules.ts'
import { called, offered, type Row, type Sheet, type Sheets, save } from '../sheets/sheets.ts'

/** The newer of a typed address and an upload holds, or the address where both are new. Emptied, it takes its picture along. */
function pictureOf({ tempUrl, badgeUrl }: SchlBadge, before: SchlBadge | undefined) {
  // An emptied address clears the picture only while the picture still is that address; an upload
  // made since then stays.
  if (!tempUrl && before?.tempUrl && before.tempUrl === badgeUrl) return { badgeUrl: undefined }
  if (tempUrl && tempUrl !== before?.tempUrl) return { badgeUrl: tempUrl }
  // Here the typed address is unchanged, so a picture that differs from it is the newer one and
  // the address gives way.
  return tempUrl && tempUrl !== badgeUrl ? { tempUrl: undefined } : {}
}

export const rules = [
  rule(Badges, {
    // Families see the badge of their class.
    read: [{ who: staff }, { who: 'signedIn', fields: ['code', 'badgeUrl'] }],
    write: ['admin'],
    unique: 'code',
    fixed: ['code'],
    stamp: (_, badge, before) => pictureOf(badge, before),
    follow({ store }, badge, before, meant) {
      if (meant === 'slip' && badge && before) correctGiven(store, badge, before)
    },
  }),
]

/** Whoever has been given the badge meanwhile has it as it should have been. */
function correctGiven(store: Records, badge: SchlBadge, before: SchlBadge) {
  const { schoolID, code, desc: badgeDesc = code, badgeUrl, points } = badge
  for (const given of store.find(Appraisals, { schoolID, badgeId: code })) {
    // Points follow only where they were the badge's own: when 5 is put right to 10, a given 5
    // becomes 10, but a given 7 stays.
    const own = given.points === before.points ? points : given.points
    store.put(Appraisals, { ...given, badgeDesc, badgeUrl, points: own })
  }
  for (const { _id } of store.find(Students, { schoolID, 'house.badgeId': code }))
    store.update(Students, _id, { set: { house: { badgeId: code, badgeDesc, badgeUrl: badgeUrl ?? '' } } })
  for (const award of store.find(EmployeeAwards, { schoolId: schoolID, 'badge.badgeId': code }))
    store.put(EmployeeAwards, { ...award, badge: { badgeId: code, badgeDesc, badgeUrl, points } })
}

const badges: Sheet<Row<'feeDetails'>> = {
  load(context, { action, type, image, ...badge }, { meant }) {
    const known = called(context.store, Badges, 'code', badge.code)
    // Missing points become NaN, which equals nothing, so such a row counts as changed.
    const isOther = badge.desc !== undefined || image !== undefined || Number(badge.points) !== known?.points
    const why = known && isOther ? meant(meanings.badge) : undefined
    // A known badge keeps its stored code, while a new “star” becomes “STAR”.
    const code = known?.code ?? badge.code.toUpperCase()
    save(context, Badges, known, { ...badge, code, typeb: type, badgeUrl: image }, why)
  },
  rows: ({ store }) =>
    store.find(Badges, {}, { sort: { code: 1 } }).map(badge => ({
      ...badge,
      type: badge.typeb,
      image: badge.badgeUrl,
      applicableFor: offered(sheetLayouts.badges.columns.applicableFor, badge.applicableFor),
    })),
}

/** The second bears another title, but has the columns of a badge. */
export const sheets: Sheets = { badges, feeDetails: badges }
