import { staff } from '../../contract/access.ts'
import { Badges, type SchlBadge } from '../../contract/diary/badges.ts'
import { rule } from '../core/rules.ts'
import { type Sheets, save } from '../setup/sheets.ts'

/** Of a typed address and an uploaded picture, the newer holds; the address where both come at once. */
function pictureOf({ tempUrl, badgeUrl }: SchlBadge, before: SchlBadge | undefined) {
  if (tempUrl && tempUrl !== before?.tempUrl) return { badgeUrl: tempUrl }
  return tempUrl && tempUrl !== badgeUrl ? { tempUrl: undefined } : {}
}

export const rules = [
  rule(Badges, {
    read: staff,
    write: ['admin'],
    unique: 'code',
    fixed: ['code'],
    stamp: (_, badge, before) => pictureOf(badge, before),
  }),
]

export const sheets: Sheets = {
  8: {
    needs: ['code', 'type', 'points', 'applicableFor'],
    load(context, { action, type, image, ...badge }) {
      const code = badge.code.toUpperCase()
      save(context, Badges, context.store.first(Badges, { code }), { ...badge, code, typeb: type, badgeUrl: image })
    },
    rows: ({ store }) =>
      store
        .find(Badges, {}, { sort: { code: 1 } })
        .map(badge => ({ ...badge, type: badge.typeb, image: badge.badgeUrl })),
  },
}
