/*
 * Lists the leave types as cards, each linking to its detail page, and offers one action for the
 * whole school. The list takes its records and its forms from the leaveTypes master, so this code
 * decides only how a card looks and what the extra action does.
 */
import { Plane, UsersRound } from 'lucide-preact'
import { leaveYears, type SchlLeaveType } from '../../../contract/attendance/staffLeave.ts'
import { yesOrNo } from '../../../contract/words.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { MasterList } from '../../kit/masters/MasterList.tsx'
import { leaveTypes } from './leaveTypes.ts'

/** The types of leave that employees may take, each for one year. */
export default function SchoolLeave() {
  return (
    <MasterList
      of={leaveTypes}
      title="Manage Leaves"
      icon={Plane}
      actions={<LoadToAll />}
      card={type => <LeaveType {...type} />}
      detail={{ href: '/schoolleaveone' }}
    />
  )
}

const LeaveType = ({ desc, leaveYear, numberOfLeave, autoInclude }: SchlLeaveType) => (
  <>
    <p>{desc}</p>
    <Details
      of={[
        ['Year', leaveYear],
        ['Leave Entitlement(days)', numberOfLeave],
        ['Auto Include', yesOrNo(autoInclude)],
      ]}
    />
  </>
)

/**
 * The year picked in the question is what run receives, and it goes to the service with the school
 * in context. The session's current year is preselected. Each year is both value and label, since
 * the question takes its choices as such pairs.
 */
const LoadToAll = () => (
  <ActionButton
    label="Load to all employee"
    icon={UsersRound}
    look="soft"
    ask={asking.choice(
      'Select Year',
      leaveYears.map(year => ({ value: year, label: year })),
      { placeholder: 'Select year', missing: 'You need to select year :)', value: school()?.currYear },
    )}
    run={year => call('calcAllLeave', { schoolId: state.school!, year, query: 'ALL' })}
    wait="Please be patient ..may take some time"
    done={['success', 'Done! ']}
    failed={['error', 'Ooops! ..met with an error ']}
    toast
  />
)
