/*
 * Offers a button that enrols a student in a class or sends a request for it, depending on who is
 * acting. A table holds the wording and the server method for each role, and roadInto picks the
 * entry from the role and the class. The button's question yields a student id, which the call to
 * the server then takes. A role without an entry sees nothing.
 */
import { useSignal } from '@preact/signals'
import { admin } from '../../../contract/access.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { isMember } from '../../../contract/classes/stays.ts'
import { acting, actingAtHome, signature } from '../../core/person/acting.ts'
import { ownLists } from '../../core/person/own.ts'
import { allowed, user, usrRole } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { account, call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { tell } from '../../core/work/notices.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Choice } from '../../kit/Choice.tsx'

const criteria = 'Please make sure you have read the eligibility criteria.'
const request = 'A request for enrollment will be sent to School Admin.'
const fees = 'The Enrollment is subject to payment of fees!'
const typeId = 'Please enter Student ID to enroll.'

/**
 * The request to the office, on which the roads build. Each spreads it first and then overrides,
 * so the order of the spreads matters: SchoolAdmin takes its method from atOnce, but its own done
 * comes later and wins.
 */
const asked = {
  method: 'addEnrollManual',
  confirm: 'Ok,Enroll!',
  done: 'Request sent for Enrollment!',
  failed: 'Problem - ',
  already: 'You are already enrolled in the class/group',
  /** The student's id is typed in. */
  typed: false,
} as const
const byParent = { ...asked, failed: 'Problem : ', already: 'Already enrolled in the class/group' }
const atOnce = { method: 'addEnrollAuto', done: 'Enrollment success, please pay fees!' } as const

/** How each role enrols a student. */
const roads = {
  Student: {
    ...asked,
    text: `Automatic enrollment not allowed. ${criteria} ${request} ${fees}`,
    failed: 'Error Processing - ',
  },
  Parent: { ...byParent, text: `Automatic enrollment not allowed for this class. ${criteria} ${request} ${fees}` },
  parentAtOnce: {
    ...byParent,
    ...atOnce,
    text: `Automatic enrollment allowed. ${criteria} ${fees}`,
    confirm: 'Ok, Enroll!',
  },
  Teacher: {
    ...asked,
    typed: true,
    text: `Automatic enrollment not allowed. ${criteria} ${typeId} ${request} ${fees}`,
  },
  SchoolAdmin: {
    ...asked,
    ...atOnce,
    typed: true,
    text: `${typeId} ${criteria} ${fees}`,
    done: 'The student is enrolled.',
  },
}

function roadInto({ enrollAuto }: Classyear) {
  // Who approves all messages writes for the school, but only its administrators enrol at once.
  const role = acting.value === 'SchoolAdmin' && !allowed(admin) ? actingAtHome(usrRole.value!) : acting.value
  // The class setting for automatic enrolment changes the road of parents only. A student or
  // teacher sends a request even where it is on, and an administrator enrols at once even where it
  // is off.
  if (role === 'Parent' && enrollAuto) return roads.parentAtOnce
  return Object.entries(roads).find(([name]) => name === role)?.[1]
}

/** Enrols a student, or asks the office to. A family says which child, unless one is in context or it has only one. */
export function Enrol({ into }: { into: Classyear }) {
  const children = ownLists()?.stdlist ?? []
  // This sets the choice on the first render only. An only child is chosen outright. Among
  // several, the student in context is chosen if it is one of them, and otherwise nobody is.
  const chosen = useSignal(
    children.length === 1 ? children[0]!.id : children.find(({ id }) => id === state.student)?.id,
  )
  const road = roadInto(into)
  // This return has to stay below useSignal, as hooks must run in the same order on every render.
  if (!road) return null
  const { method, text, confirm, typed, already, done, failed } = road

  // Yields the id to enrol, or something falsy when the person cancels, enters nothing or names a
  // student who is already a member.
  async function askWhom() {
    // A typed id is taken as entered, without spaces around it. A child's id from the list loses
    // the school's prefix, by length: for school GRN, 'GRN-S1' becomes 'S1'.
    const studentID = typed
      ? (await asking.text('Enroll!', { text, confirm, placeholder: 'Enter Student ID' })())?.trim()
      : (await asking.sure(text, confirm, 'Enroll!')()) && chosen.value?.slice(`${into.schoolID}-`.length)
    if (!studentID || !isMember(into, studentID)) return studentID
    void tell('Error!', already)
  }
  // The time is taken when the call is made, not when the button is drawn.
  const enrol = (studentID: string) =>
    call(
      method,
      state.school!,
      into._id,
      into._id,
      studentID,
      account.value,
      user.value?.username,
      signature.value,
      new Date(),
    )

  // The choice appears only where there are several children to choose from. Where the id is
  // typed, the button is never refused for want of a child, since the question itself asks for the
  // student.
  return (
    <div class="flex flex-wrap items-end gap-3 *:[.field]:w-52">
      {!typed && children.length > 1 && (
        <Choice
          label="Student"
          options={children.map(({ id, studentName }) => ({ value: id, label: studentName }))}
          value={chosen.value}
          onValue={id => (chosen.value = id)}
        />
      )}
      <ActionButton
        label="Enroll"
        refused={!typed && !chosen.value && 'Please choose the student.'}
        ask={askWhom}
        run={enrol}
        done={done}
        failed={failed}
      />
    </div>
  )
}
