import { FeeTemplates, idsRepeated, templateId } from '../../contract/fees/records.ts'
import { signedIn, wrong } from '../core/access.ts'
import { type Publishers, records } from '../core/live.ts'
import { rule } from '../core/rules.ts'
import { created } from '../core/writer.ts'

export const rules = [
  rule(FeeTemplates, {
    // They are the school's price list: whoever enrols in a group is shown what it costs.
    read: 'signedIn',
    write: ['admin'],
    unique: 'code',
    check(_, template) {
      const problem = idsRepeated(template)
      if (problem) throw wrong(problem)
    },
    stamp: (context, { schoolID, code }, before) =>
      before ? {} : { _id: templateId(schoolID, code), ...created(context) },
  }),
]

export const publications: Publishers = {
  feetemplate: signedIn(({ school }) => [records(FeeTemplates, { schoolID: school()._id })]),
}
