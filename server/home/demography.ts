/*
 * Works out where the students and employees of a school or a class live, for a map, along with
 * the staff and students of its classes. `mapcoordB` turns the id into an `Area`, asserts the
 * matching feature, makes a `Home` for each person, and lets `figuresOf` reduce these to
 * positions, names and counts. `isOpen` travels with each home, so a home can be counted while its
 * position is held back.
 */
import { management, schoolside } from '../../contract/access.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Classyear, StaffRollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { isAwaited, remainingIn } from '../../contract/classes/stays.ts'
import type { ClassBlock, Demography } from '../../contract/home/calls.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { readPosition } from '../../contract/position.ts'
import { compare } from '../../contract/query.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { School } from '../../contract/setup/school.ts'
import { isToCome } from '../classes/members/stays.ts'
import { type Context, type Handlers, signedIn } from '../core/rights/access.ts'
import { assertOn } from '../core/rights/features.ts'
import { seen } from '../core/rights/reads.ts'

/**
 * `at` is the location as it was stored. It may be missing or unreadable, and `figuresOf` sorts
 * that out.
 */
interface Home {
  name: string
  at: string | undefined
  /** The asker may know where it is. */
  isOpen: boolean
}

/**
 * One shape for a school and for a class, so that the later steps needn't tell them apart.
 */
interface Area {
  school: School
  name: string
  classes: Classyear[]
  students: Student[]
  /** Those who work there, by the ids of their records. */
  employees: string[]
}

/**
 * The id is tried as a school first, and `classOf` is reached only when no school has it. The
 * caller asserts the feature afterwards, because which one applies depends on what the id turned
 * out to be.
 */
function areaOf({ store, classOf }: Context, id: string): Area {
  const school = store.get(Schools, id)
  if (school) {
    const here = { schoolID: id, status: true }
    return {
      school,
      name: school.schoolName ?? id,
      classes: store.find(Classes, { ...here, typeOfClass: 'Main' }).sort((a, b) => compare(a._id, b._id)),
      students: store.find(Students, here).filter(each => !isToCome(each)),
      employees: store.find(Employees, here).flatMap(each => (isToCome(each) ? [] : each._id)),
    }
  }
  // A class stands as the only entry of its own list. Teachers whose line has no `_id` are passed
  // over, as there is no record to look up.
  const aClass = classOf(id)
  return {
    school: store.need(Schools, aClass.schoolID),
    name: className(aClass),
    classes: [aClass],
    students: remainingIn(aClass, aClass.studentList)
      .filter(each => !isAwaited(aClass, each))
      .flatMap(each => store.get(Students, each._id) ?? []),
    employees: remainingIn(aClass, aClass.classTeacher).flatMap(each => each._id ?? []),
  }
}

/** Employees say where they live in their own profile, and only the management is told. */
function homesOfEmployees({ store, is }: Context, { school, employees }: Area): Home[] {
  return employees.flatMap(id => {
    const employee = store.get(Employees, id)
    if (!employee) return []
    // The home hangs on the account, which is reached through the role record. That record is
    // matched by `teacherID` and not by the employee's `_id`. Somebody without a location stays in
    // the list and still counts towards `all`.
    const role = store.first(RoleRecords, { schoolId: school._id, employeeId: employee.teacherID })
    return {
      name: employee.teacherName,
      at: store.get(Accounts, role?.userId)?.profile?.location?.loc,
      isOpen: is(management),
    }
  })
}

function blockOf(aClass: Classyear): ClassBlock {
  const named = ({ teacherName, teacherID }: StaffRollLine) => ({ teacherName, teacherID })
  const staff = remainingIn(aClass, aClass.classTeacher)
  // Everybody whose `headTeacher` isn't exactly this text goes to `otherT`.
  const leads = (each: StaffRollLine) => each.headTeacher === 'Class-Teacher'
  return {
    classID: aClass._id,
    classD: aClass.classDescription ?? '',
    classT: staff.filter(leads).map(named),
    otherT: staff.filter(each => !leads(each)).map(named),
    student: remainingIn(aClass, aClass.studentList).map(({ studentName, studentID }) => ({ studentName, studentID })),
  }
}

/**
 * Positions and names come from the same list in the same order, so they pair up by index. The
 * counts also cover homes that aren't open. Of ten homes, nine with a text and eight of those
 * readable, `placed` is 8, `all` is 10 and `unreadable` is 9 - 8 = 1.
 */
function figuresOf(homes: Home[]) {
  const placed = homes.filter(home => readPosition(home.at))
  const shown = placed.filter(home => home.isOpen)
  return {
    positions: shown.map(home => home.at!),
    names: shown.map(home => home.name),
    placed: placed.length,
    all: homes.length,
    unreadable: homes.filter(home => home.at).length - placed.length,
  }
}

export const methods: Handlers = {
  mapcoordB: signedIn((context, id): Demography => {
    const { store, asker, is } = context
    const area = areaOf(context, id)
    if (id === area.school._id) assertOn(context, 'schoolDemography')
    else assertOn(context, 'classDemography', id)
    const isStaff = is(schoolside)
    // A student's home is open when the asker's own view of the record still holds `loc`.
    const homes = area.students.map(student => ({
      name: studentCalled(student),
      at: student.loc,
      isOpen: !!seen(context, 'Student', student)?.loc,
    }))
    // For those who aren't staff, closed homes go before the counting, so the totals don't tell
    // how many others there are. Staff keep them: their counts are whole, while the positions
    // still follow `isOpen`.
    const students = figuresOf(isStaff ? homes : homes.filter(home => home.isOpen))
    const employees = figuresOf(isStaff ? homesOfEmployees(context, area) : [])
    return {
      selfloc: store.get(Accounts, asker.userId)?.profile?.location?.loc,
      sloc: area.school.location,
      clocS: students.positions,
      m1locname: students.names,
      clocT: employees.positions,
      m2locname: employees.names,
      sdesc: isStaff ? `${area.name}: ${students.all} students and ${employees.all} employees` : '',
      maplist: isStaff ? area.classes.map(blockOf) : [],
      scnt1: students.placed,
      scnt2: students.all,
      scnt3: students.unreadable,
      tcnt1: employees.placed,
      tcnt2: employees.all,
      tcnt3: employees.unreadable,
    }
  }),
}
