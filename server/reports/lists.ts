/*
 * Answers the managers' tabular reports with plain rows under `rlist`: students, employees,
 * classes and uses of SMS. Each handler reads its records from the store, copies the named fields
 * with `picked` and adds what has to be worked out. Classes and contacts of a student become flat
 * texts and columns, while lists within a class row become markup for a single cell.
 */
import dayjs from 'dayjs'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { roleIn } from '../../contract/classes/names.ts'
import { remainingIn, teacherOf } from '../../contract/classes/stays.ts'
import { datedNames, fromWhen } from '../../contract/classes/years.ts'
import { dateOf, dayAt } from '../../contract/days.ts'
import { contactsOf } from '../../contract/people/contacts.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { classFields, employeeFields, type StudentRow, studentFields } from '../../contract/reports/lists.ts'
import { SmsUses } from '../../contract/setup/kinds.ts'
import { lines, markupOf } from '../core/outgoing/markup.ts'
import { type Handlers, managers } from '../core/rights/access.ts'
import { classesIn, employeesIn, studentsIn } from './shared.ts'

/** Without what is missing: thousands of rows travel at once. */
function picked<T, K extends keyof T>(record: T, fields: readonly K[]) {
  const row = {} as Pick<T, K>
  // Only undefined is left out. Null, 0, false and the empty text are values and travel with the
  // row.
  for (const field of fields) if (record[field] !== undefined) row[field] = record[field]
  return row
}

/**
 * Pairs the start of a column's name with the contact's field. `as const` keeps the field names
 * literal, so that `each[field]` type-checks.
 */
const contactFields = Object.entries({
  name: 'name',
  relationship: 'relation',
  mobile: 'mobileNo',
  phone: 'phoneNo',
  qual: 'qual',
  occu: 'occu',
  mail: 'mailID',
  address: 'offAddress',
} as const)

/**
 * Numbers the columns by the contact's place: a second contact with the relation Mother gives
 * `relationship2: 'Mother'`. Empty fields give no column, and from the third contact on nothing is
 * shown. The order is that of `contactsOf`, which can differ from the order in the record.
 */
const columnsOfContacts = (student: Student): StudentRow =>
  Object.fromEntries(
    contactsOf(student)
      .slice(0, 2)
      .flatMap((each, index) =>
        contactFields.flatMap(([column, field]) => (each[field] ? [[`${column}${index + 1}`, each[field]]] : [])),
      ),
  )

/**
 * The class texts are set after the picked fields, so they win over a raw list of the same name.
 */
const withClasses = (student: Student): StudentRow => ({
  ...picked(student, studentFields),
  currClasses: datedNames(student.currClasses),
  oldClasses: datedNames(student.oldClasses),
})

/**
 * Puts each entry on a line of its own. The default lets a class without terms or subjects give an
 * empty cell.
 */
const cell = (entries: string[] = []) => markupOf(lines(entries))

function subjectsOf(aClass: Classyear) {
  return aClass.subList?.map(taught => {
    // Asks the class for the teacher instead of reading the name off the subject. Where
    // `teacherOf` finds nobody, the subject stands alone, without the colon.
    const teacher = teacherOf(aClass, taught)
    return `${subjectCalled(taught)}${teacher ? `: ${teacher.teacherName}` : ''}`
  })
}

/**
 * The lists start from all students, employees and classes, including those no longer active; the
 * list of students who left narrows them by `status`. Student1 splits the current places into the
 * main class and everything else, which goes to `currClasses1`. SMS uses come newest first. A term
 * without a description shows its id, and a class teacher without a role shows as Teacher.
 */
export const methods: Handlers = {
  repTabularStudent1Data: managers(({ store }) => ({
    rlist: studentsIn(store).map(student => ({
      ...picked(student, studentFields),
      ...columnsOfContacts(student),
      currClasses: datedNames(student.currClasses?.filter(each => each.type === 'Main')),
      currClasses1: datedNames(student.currClasses?.filter(each => each.type !== 'Main')),
    })),
  })),

  repTabularStudentLeftData: managers(({ store }) => ({
    rlist: studentsIn(store)
      .filter(each => !each.status)
      .map(withClasses),
  })),

  repTabularStudentAddData: managers(({ store }) => ({
    rlist: studentsIn(store).map(student => ({ ...withClasses(student), ...columnsOfContacts(student) })),
  })),

  repTabularteacher1Data: managers(({ store }) => ({
    rlist: employeesIn(store).map(each => picked(each, employeeFields)),
  })),

  repTabularSMSData: managers(({ store }) => ({
    rlist: store.find(SmsUses, {}, { sort: { at: -1 } }).map(({ by, count, at }) => ({
      month: dayjs(at).format('YYYY-MM'),
      day1: dateOf(dayAt(at)),
      type: by,
      count,
      creationDt: dayjs(at).format('YYYY-MM-DD HH:mm'),
    })),
  })),

  repTabularClassStdData: managers(({ store }) => ({
    rlist: classesIn(store).map(aClass => ({
      ...picked(aClass, classFields),
      studentList: markupOf(
        remainingIn(aClass, aClass.studentList)
          .map(each => `${each.studentName ?? ''} (${[each.studentID, fromWhen(each.doj)].filter(Boolean).join(', ')})`)
          .join(', '),
      ),
    })),
  })),

  repTabularClassTeachData: managers(({ store }) => ({
    rlist: classesIn(store).map(aClass => ({
      ...picked(aClass, classFields),
      termList: cell(aClass.termList?.map(each => `${each.desc || each.termId} (${each.contribution}%)`)),
      subList: cell(subjectsOf(aClass)),
      classTeacher: cell(
        remainingIn(aClass, aClass.classTeacher).map(
          each => `${each.teacherName} (${roleIn(aClass, each) || 'Teacher'})`,
        ),
      ),
    })),
  })),
}
