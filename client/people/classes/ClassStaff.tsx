/*
 * Shows the employees who serve in the class in context, as cards or as tiles. The class record
 * names them, and each is then looked up among the employees of the school. Staff who lead the
 * class also get actions, which call the server by the employee's `teacherID` and the class and
 * school in context.
 */
import { management } from '../../../contract/access.ts'
import { servingIn } from '../../../contract/classes/stays.ts'
import type { Teacher as Employee } from '../../../contract/people/employee.ts'
import { isStaff } from '../../core/person/acting.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { leads } from '../../core/school/leads.ts'
import { Classyear, Teacher } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Html } from '../../kit/Html.tsx'
import { Missing } from '../../kit/states.tsx'
import { employeeAsPerson, introduction } from '../employees/card.ts'
import { askEmployeeLeft } from '../leaving.ts'
import { asCards, CardsSwitch, People, PersonCard, PersonTile } from '../PersonCard.tsx'

/** Those who work with the class in context. */
export function ClassStaff() {
  const asked = [useSubscription('classesone', state.class), useSubscription('teachersCls', state.class)]
  const aClass = Classyear.findOne(state.class)
  // Someone whose record isn't found is left out rather than shown blank. The `Set` drops a person
  // who serves in the class more than once; it compares by identity, so it counts on `findOne`
  // giving the same object for the same id.
  const employees = [
    ...new Set(servingIn(aClass).flatMap(each => Teacher.findOne(`${state.school}-${each.teacherID}`) ?? [])),
  ]
  return (
    <>
      <div>
        <CardsSwitch />
      </div>
      {aClass?.clsTeacherinfo && <Html of={aClass.clsTeacherinfo} class="card-box" />}
      {!employees.length && <Missing of={asked} />}
      <People>
        {employees.map(employee => (
          <Colleague key={employee._id} of={employee} />
        ))}
      </People>
    </>
  )
}

/**
 * The same person and actions go to either look, so switching between cards and tiles changes only
 * the lines of introduction. With the designation "Clerk" and the other role "Coach", `does` reads
 * "Clerk · Coach"; an empty one leaves no stray dot.
 */
function Colleague({ of }: { of: Employee }) {
  const person = { ...employeeAsPerson(of), does: [of.designation, of.otherRole].filter(Boolean).join(' · ') }
  const actions = isStaff() && leads(Classyear.findOne(state.class)) && <Actions of={of} />
  return asCards.value ? (
    <PersonCard of={person} lines={introduction(of)} actions={actions} />
  ) : (
    <PersonTile of={person} actions={actions} />
  )
}

const failed = 'You may not have access - '

/**
 * Leading the class is already settled by `Colleague`. Changing the status needs `management` on
 * top, since it reaches beyond this class: the employee becomes inactive and leaves all classes.
 * Removing touches this class alone.
 */
const Actions = ({ of: { teacherID } }: { of: Employee }) => (
  <>
    {allowed(management) && (
      <ActionButton
        label="Status"
        look="ghost"
        class="px-2"
        ask={askEmployeeLeft}
        run={() => call('changeTeacher', teacherID, state.class!, state.school!, 'change')}
        done={['Status Changed!', 'Status changed to Inactive for the Teacher and Teacher removed from all classes.']}
        failed={failed}
      />
    )}
    <ActionButton
      label="Remove"
      look="ghost"
      class="px-2"
      ask={asking.toDelete('You are removing this Teacher from this class', 'Yes, remove!')}
      run={() => call('removeTeacher', teacherID, state.class!, state.school!, 'remove')}
      done={['Changed!', 'Removed Teacher from this class.']}
      failed={failed}
    />
  </>
)
