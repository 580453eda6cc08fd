import { type Classyear, classLabel, presentIn } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { type FeeTemplate, idsRepeated, templateId } from '../../contract/fees/records.ts'
import { Students } from '../../contract/people/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'
import { signedIn, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { created } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { codesIn, isNamed } from './charges.ts'

/** Whoever was charged by one of the templates of a class isn't any more when the class gives it up. */
export function endChoices(store: Records, aClass: Classyear, before: Classyear) {
  const lost = before.feeTemplate?.filter(code => !aClass.feeTemplate?.includes(code)) ?? []
  const charged = presentIn(aClass).filter(line => line.feeId && lost.includes(line.feeId))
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
    stamp: (context, template, before) =>
      before ? {} : { _id: templateId(template.schoolID, template.code), ...created(context) },
    follow({ everything }, template, before, meant) {
      if (!template) assertUnused(everything, before!, `${before!.code} can't be deleted`)
      else if (before)
        changeMembership(everything, rolls => {
          rolls.fees.templateChanged(before)
          rolls.fees.explain(meant, usersOf(everything, before))
        })
    },
  }),
]

export const publications: Publishers = {
  feetemplate: signedIn(({ school }) => [records(FeeTemplates, { schoolID: school()._id })]),
}
