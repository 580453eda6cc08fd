/*
 * Builds the form of a class's basic details from three groups of fields, leaving out the lead
 * fields for whoever may not staff the class.
 */
import { describedFields, enrolmentFields, leadFields, openingFields } from '../../../contract/classes/classyear.ts'
import { _ } from '../../core/texts/index.ts'
import { formPage, mayStaff } from './ClassPage.tsx'

/**
 * Shared by the fields that depend on `typeOfClass` being "Main"; the badge spreads it to add a
 * label.
 */
const main = { when: { typeOfClass: 'Main' } }

const fields = [...openingFields, ...describedFields, ...enrolmentFields] as const

/** What the class is, what it costs and whether people can enrol in it. */
export default formPage(
  () => ({ title: _('classBasic_1', 'Class Details') }),
  of => ({
    fields: fields.filter(name => mayStaff(of) || !leadFields.includes(name as never)),
    looks: {
      classDescription: main,
      classDescriptionLong: main,
      classbadgeId: { ...main, label: 'Class Badge' },
      currFilledSeat: { hint: 'Counted anew whenever students join or leave.' },
    },
  }),
)
