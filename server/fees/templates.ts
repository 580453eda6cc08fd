import { isDeepStrictEqual } from 'node:util'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { classLabel } from '../../contract/classes/names.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addMonths, type Day, dayOf, formatDay, today } from '../../contract/days.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { type FeeTemplate, idsRepeated, type TemplateItem, templateId } from '../../contract/fees/records.ts'
import { overlap, spanOf } from '../../contract/fees/schedule.ts'
import type { Meant } from '../../contract/meant.ts'
import { Students } from '../../contract/people/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'
import { signedIn, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { created } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { codesIn, isNamed } from './charges.ts'
import { followFees } from './following.ts'

/**
 * Whoever was charged by one of the templates of a class isn't any more when the class gives it up, nor by it alone when the class
 * had no other until now.
 */
export function endChoices(store: Records, aClass: Classyear, before: Classyear) {
  const [former = [], now = []] = [before.feeTemplate, aClass.feeTemplate]
  const isOnly = former.length === 1 && now.length > 1
  const ended = former.filter(code => isOnly || !now.includes(code))
  const charged = presentIn(aClass).filter(line => line.feeId && ended.includes(line.feeId))
  if (charged.length)
    changeMembership(store, rolls => {
      for (const line of charged) rolls.join(aClass._id, store.need(Students, line._id), { feeId: null })
    })
}

const usersOf = (store: Records, template: FeeTemplate) =>
  store.find(Classes, { schoolID: template.schoolID }).filter(each => isNamed(template, codesIn(each)))

function assertUnused(store: Records, template: FeeTemplate, refusal: string) {
  const names = usersOf(store, template).map(classLabel)
  const more = names.length > 3 ? ` and ${names.length - 3} more` : ''
  if (names.length) throw wrong(`${refusal}: the fees of ${names.slice(0, 3).join(', ')}${more} rest on it.`)
}

const isBegun = (item: TemplateItem) => dayOf(item.paySt) <= today()

/**
 * Next year's dates are soon entered under this year's name. The fees of one begin within twelve months, and what has begun
 * counts with them: it stays.
 */
function assertWithinYear({ feeObj }: FeeTemplate, before: FeeTemplate | undefined, meant: Meant | undefined) {
  const known = before?.feeObj ?? []
  const begun = meant === 'slip' ? [] : known.filter(isBegun)
  for (const item of feeObj.filter(each => !known.some(old => isDeepStrictEqual(old, each))))
    for (const other of [...feeObj, ...begun]) {
      const [first, last] = [item.paySt, other.paySt].map(dayOf).sort() as [Day, Day]
      if (item.year === other.year && addMonths(first, 12) <= last)
        throw wrong(
          `${item.title} is valid from ${formatDay(item.paySt)} and ${other.title} from ${formatDay(other.paySt)}, both for the school year ${item.year}. Please choose the year for which each is.`,
        )
    }
}

/** An item that is written over for the next year goes on asking this one for what it did. The same days are of one year alone. */
function earlierIn({ feeObj }: FeeTemplate, before: FeeTemplate) {
  const nowOf = (item: TemplateItem) => feeObj.find(each => each.uniqueId === item.uniqueId)
  return [...(before.earlier ?? []), ...before.feeObj.filter(nowOf)].filter(item => {
    const now = nowOf(item)
    return !now || (now.year !== item.year && !overlap(spanOf([now]), spanOf([item])))
  })
}

export const rules = [
  rule(FeeTemplates, {
    // They are the school's price list: whoever enrols in a group is shown what it costs.
    read: 'signedIn',
    write: ['admin'],
    unique: 'code',
    check({ everything }, template, before) {
      const problem = idsRepeated(template)
      if (problem) throw wrong(problem)
      if (before && before.code !== template.code) assertUnused(everything, before, "The code can't be changed")
    },
    stamp(context, template, before, meant) {
      assertWithinYear(template, before, meant)
      if (before) return { earlier: earlierIn(template, before) }
      return { earlier: [], _id: templateId(template.schoolID, template.code), ...created(context) }
    },
    follow({ everything }, template, before, meant) {
      if (!template) assertUnused(everything, before!, `${before!.code} can't be deleted`)
      else if (before) {
        const classes = usersOf(everything, before).map(aClass => ({ _id: aClass._id, before: aClass }))
        everything.atEnd(followFees, { classes, template: before, meant })
      }
    },
  }),
]

export const publications: Publishers = {
  feetemplate: signedIn(({ school }) => [records(FeeTemplates, { schoolID: school()._id })]),
}
