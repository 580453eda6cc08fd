/*
 * Lists the feedback campaigns of the class in context, each with its period and a link to its
 * detail page. The campaigns description supplies the records and dialogs, and the subscription's
 * state goes to MasterList with it.
 */
import { formatDay } from '../../../contract/days.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Details } from '../../kit/Details.tsx'
import { MasterList } from '../../kit/masters/MasterList.tsx'
import { campaigns } from './campaigns.ts'

/** Where the staff of a class create the campaigns that ask for feedback. */
export default function ClsPtm() {
  const asked = useSubscription('clsptm', state.class)
  // The order puts the latest start first: between 1 March and 1 June the difference is positive,
  // so June leads. The empty defaults keep the word 'undefined' out of the class, as '5' without a
  // section gives '5'.
  return (
    <MasterList
      of={campaigns}
      asked={asked}
      title={_('clsPtm_1', 'PTM Feedback Management')}
      classMenu
      about={formatcls()}
      actions={
        <p>
          You see here who has given feedback, but not what anybody answered. For answers to read, ask the school’s
          office for a survey.
        </p>
      }
      order={(one, other) => other.startDate.getTime() - one.startDate.getTime()}
      detail={{ href: '/clsptmdetail', label: 'Open' }}
      card={({ desc, year, class1 = '', section = '', startDate, endDate }) => (
        <>
          <p>{desc}</p>
          <Details
            of={[
              ['Year', year],
              ['Class', class1 + section],
              ['Start Date', formatDay(startDate)],
              ['End Date', formatDay(endDate)],
            ]}
          />
        </>
      )}
    />
  )
}
