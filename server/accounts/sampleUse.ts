/*
 * Makes the sample school look used: it adds family ids for the pupils of some classes, then notes
 * on which past days each member signed in. The ids are written first, and the histories read the
 * members anew from the store, so the new ids get theirs as well.
 */
import { familyUsername, type Holder } from '../../contract/accounts/ids.ts'
import { Accounts } from '../../contract/accounts/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addDays, momentOn, weekdayOf } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Sample } from '../sample/sample.ts'
import { familyRole } from './classIds.ts'
import { classesOf, familiesOf, membersOf } from './members.ts'
import { assignRoles } from './roleLists.ts'

/** The ids that teachers have made for their classes, and on which days everybody came. */
export default function use(sample: Sample) {
  const { store, some, get } = sample
  const familyOf = familiesOf(membersOf(store, 'GRN'))
  // The classes of the sample's own families are left for whoever tries making ids.
  const rolls = classesOf(store, 'GRN')
    .filter(aClass => aClass.typeOfClass === 'Main')
    .map(presentIn)
    .filter(roll => !roll.some(each => familyOf(each._id).length))
  // At most eight classes get ids. Where chance gives 0.5, 17 parents and 4 students are asked for
  // in a class, so there are far more parents' ids.
  for (const roll of rolls.slice(0, 8)) {
    for (const { _id } of some(roll, 12 + sample.chance() * 10)) addId(sample, get(Students, _id!), 'Parent')
    for (const { _id } of some(roll, sample.chance() * 8)) addId(sample, get(Students, _id!), 'Student')
  }
  addHistories(sample)
}

function addId({ store, add, at, chance }: Sample, student: Student, holder: Holder) {
  const username = familyUsername(student._id, holder, () => false)
  // With chance from 0 to below 1 this lies 45 to 104 days back. The histories reach back 44 days,
  // so no id is used before it was made. If one of the two numbers changes, the other has to
  // follow.
  const createdAt = at(-45 - Math.floor(chance() * 60))
  // These accounts have no mail address, which addHistories takes as the mark of a family that may
  // hardly use its id. A parent of a student whose number ends in 8 stays without a contact.
  const user = add(Accounts, {
    _id: `user-${username}`,
    username,
    createdAt,
    // Some parents have yet to show who they are.
    contactIds:
      holder === 'Student' || student.studentID.endsWith('8') ? {} : { [student._id]: student.contact![0]!._id! },
  })
  assignRoles(store, {
    _id: `role-${username}`,
    userId: user._id,
    schoolId: 'GRN',
    oDate: createdAt,
    ...familyRole(student, holder),
  })
}

function addHistories({ store, today, chance }: Sample) {
  // The days run from 44 days ago to yesterday, oldest first, so the last one kept is the latest.
  // Today is left out.
  const past = Array.from({ length: 44 }, (_, place) => addDays(today, place - 44))
  const isWeekend = new Set(past.filter(day => [0, 6].includes(weekdayOf(day))))
  for (const { user, role } of membersOf(store, 'GRN')) {
    // Some families never use their id.
    const habit = role.employee ? 0.6 + chance() * 0.4 : user.emails ? 0.5 : chance() * 0.8 - 0.15
    // A day is kept when chance falls below the habit, or below a quarter of it at weekends: 0.8
    // becomes 0.2. For accounts without mail the habit can be negative, as 0.1 gives -0.07, and
    // then no day is kept and the account is skipped below.
    const days = past.filter(day => chance() < (isWeekend.has(day) ? habit / 4 : habit))
    const last = days.at(-1)
    if (!last) continue
    const since = momentOn(last, '08:15')
    // Their telephones stay signed in.
    const set = { 'services.history': { days, last: since }, 'services.signIns': [{ hash: '', since }] }
    // The dotted names set these two entries and leave whatever else is under services alone.
    store.update(Accounts, user._id, { set })
  }
}
