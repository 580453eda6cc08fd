/*
 * Lays out the form for the basic details of a class: its state and dates, its descriptions, its
 * fees and seats, and its enrolment settings. ClassPage supplies the record and ClassForm edits
 * the fields named here.
 */
import { _ } from '../../core/texts/index.ts'
import { ClassForm, ClassPage } from './ClassPage.tsx'

/**
 * A condition shared by the two descriptions and the badge, tying them to a class whose
 * typeOfClass is 'Main'. The badge spreads it so that it can add a label as well.
 */
const main = { when: { typeOfClass: 'Main' } }

/** What the class is, what it costs and whether people can enrol in it. */
export default function ClassBasic() {
  return (
    <ClassPage title={_('classBasic_1', 'Class Details')}>
      {of => (
        <ClassForm
          of={of}
          fields={[
            ...(['status', 'hideClass', 'validStDt', 'validEnDt', 'typeOfClassO', 'publish', 'publishWeb'] as const),
            ...(['classDescription', 'classDescriptionLong', 'classbadgeId', 'content', 'whoShouldAttend'] as const),
            ...(['pgmDir', 'feeTemplate', 'maxSeats', 'currFilledSeat'] as const),
            ...(['enroll', 'enrollAuto', 'enrollStDt', 'enrollEnDt'] as const),
          ]}
          looks={{
            classDescription: main,
            classDescriptionLong: main,
            classbadgeId: { ...main, label: 'Class Badge' },
            currFilledSeat: { hint: 'Counted anew whenever students join or leave.' },
          }}
        />
      )}
    </ClassPage>
  )
}
