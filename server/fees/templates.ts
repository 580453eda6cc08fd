import { type Classyear, classLabel, staysOf } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { type FeeTemplate, idsRepeated, templateId } from '../../contract/fees/records.ts'
import type { Records } from '../core/records/records.ts'
import { signedIn, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { created } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { pastOf } from './places.ts'
import { isNamed } from './prices.ts'
import { yearsOf } from './recalculation.ts'
import { firstYear, itemsByYear } from './years.ts'

/** The templates that a class names, for all or for one of its students. */
export const codesIn = ({ feeTemplate = [], studentList = [] }: Classyear) => [
  ...feeTemplate,
  ...studentList.flatMap(staysOf).flatMap(stay => stay.feeId || []),
]

/** The classes that charge by it, or once did. */
const classesUsing = (store: Records, template: FeeTemplate) =>
  store
    .find(Classes, { schoolID: template.schoolID })
    .filter(aClass =>
      isNamed(template, [...codesIn(aClass), ...pastOf(store, aClass).templates.flatMap(each => each.codes)]),
    )

const yearsUsing = (store: Records, template: FeeTemplate) => [...yearsOf(classesUsing(store, template))]

/** When a class of a second year names a template, the items stay one year's: the other waits for its own dates. */
export function keepToOneYear(store: Records, aClass: Classyear) {
  const codes = codesIn(aClass)
  for (const template of store.find(FeeTemplates, { schoolID: aClass.schoolID })) {
    const years = !template.byYear && isNamed(template, codes) ? yearsUsing(store, template) : []
    if (years.length > 1) store.withoutRules.put(FeeTemplates, { ...template, byYear: firstYear(template, years) })
  }
}

function assertUnused(store: Records, template: FeeTemplate, refusal: string) {
  const names = classesUsing(store, template).map(classLabel)
  const more = names.length > 3 ? ` and ${names.length - 3} more` : ''
  if (names.length) throw wrong(`${refusal}: the fees of ${names.slice(0, 3).join(', ')}${more} rest on it.`)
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
    stamp(context, template, before) {
      const { everything, isSlip } = context
      if (!before) return { _id: templateId(template.schoolID, template.code), ...created(context) }
      return { byYear: itemsByYear(template, before, yearsUsing(everything, before), isSlip) }
    },
    follow({ everything }, template, before) {
      if (!template) assertUnused(everything, before!, `${before!.code} can't be deleted`)
    },
  }),
]

export const publications: Publishers = {
  feetemplate: signedIn(({ school }) => [records(FeeTemplates, { schoolID: school()._id })]),
}
