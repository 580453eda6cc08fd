/*
 * Settles who may see, enter and correct check-ups, and carries them to families and to and from
 * sheets. `keeps` is the condition that inserting, correcting, releasing and the sheets share. The
 * rules stamp what is written and tell families of changes to what they could already see, while
 * `showMedicalRec` tells them when a check-up is first shown.
 */
import { staff as staffRoles } from '../../contract/access.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf, dayOf, today } from '../../contract/days.ts'
import { CheckUps } from '../../contract/health/kinds.ts'
import { type CheckUp, CheckUpSchema } from '../../contract/health/records.ts'
import { carers, infirmary } from '../../contract/health/roles.ts'
import { Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Selector } from '../../contract/query.ts'
import { classCard, onRoll } from '../classes/cards.ts'
import { toldOf } from '../core/outgoing/notify.ts'
import { type Context, type Handlers, isOwn, only, Refused, signedIn } from '../core/rights/access.ts'
import { familyFinds, finds } from '../core/rights/features.ts'
import { rule, servesClassOf } from '../core/rights/rules.ts'
import { type Acting, createdByEmployee, modifiedByEmployee } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { teachesClass } from '../diary/readers.ts'
import { alike, called, found, type Row, type Sheets, save } from '../sheets/sheets.ts'
import { lineOf, patientOf, servesMainClass } from './patients.ts'
import { tellOfChange, tellParents } from './telling.ts'

/**
 * Having one of these roles isn't enough by itself: `keeps` then looks at the class.
 */
const keepers = [...staffRoles, ...carers]
/** The crew of a bus works with its route as teachers do with a class, but examines nobody. */
const keeps = (context: Context, { classId }: Pick<CheckUp, 'classId'>) =>
  context.is(carers) || (finds(context, 'checkUps') && teachesClass(context, classId))

function entered(acting: Acting, { classId, studentID, observationDate }: CheckUp) {
  // Looked up for the day of the observation and not for today, so a check-up can be entered
  // later.
  const line = lineOf(acting.store, classId, studentID, observationDate)
  // `stdId` is the student's number, while the check-up's own `studentID` is the id of the record.
  // The sheet gives out the number.
  return { stdId: line.studentID, studentName: line.studentName, ...createdByEmployee(acting) }
}

/** Who merely teaches there rewrites nobody's findings. */
const corrects = {
  who: keepers,
  // Both halves count: staff who wrote a check-up but no longer teach the class can't correct it,
  // nor can those who teach it but didn't write it.
  if: (context: Context, checkUp: CheckUp) =>
    keeps(context, checkUp) && (context.is(carers) || isOwn(context, checkUp.creationUId)),
}

export const rules = [
  // The infirmary examines every class, and works with none.
  rule(Classes, {
    read: [{ who: infirmary, fields: [...classCard, ...onRoll] }],
  }),
  rule(CheckUps, {
    read: [
      { who: carers },
      { who: staffRoles, if: servesClassOf },
      { who: staffRoles, if: (context, { studentID }) => servesMainClass(context, studentID) },
      { who: 'signedIn', if: (context, of) => of.showHide && familyFinds(context, 'health', of.studentID) },
    ],
    insert: [{ who: keepers, if: keeps }],
    update: [corrects],
    remove: [corrects],
    fixed: ['classId', 'studentID', 'observationDate'],
    // The number and name are taken once, on entry. A correction adds only who made it, which fits
    // the fixed class, student and day.
    stamp: (context, checkUp, before) => (before ? modifiedByEmployee(context) : entered(context, checkUp)),
    // Hiding or removing a check-up passes undefined as its new state. One that wasn't shown
    // before is skipped here, since its first showing is told by `showMedicalRec`.
    follow: ({ store }, checkUp, before) =>
      before?.showHide &&
      tellOfChange(store, CheckUps, before.studentID, Object.keys(CheckUpSchema.entries), [
        before,
        checkUp?.showHide ? checkUp : undefined,
      ]),
  }),
]

/**
 * The arguments go by position, so the unused ones have to stay in their places. Who made the
 * change is taken from the context, not from what the caller sends.
 */
export const methods: Handlers = {
  showMedicalRec: only(keepers)((context, id, _user, _employee, _name, _at, showHide) => {
    const { store } = context
    const before = store.need(CheckUps, id)
    // Judged by the class of the stored check-up, as the caller names nothing but an id.
    if (!keeps(context, before)) throw new Refused()
    const checkUp = store.update(CheckUps, id, { set: { showHide, ...modifiedByEmployee(context) } })
    // Hiding tells nobody, and showing what was already shown doesn't tell the parents a second
    // time.
    if (!showHide || before.showHide) return ''
    return toldOf(tellParents(store, CheckUps, checkUp.studentID, checkUp))
  }),
}

export const publications: Publishers = {
  clsstudentother: only(keepers)(({ is, classOf }, classId, msgType) => {
    // Carers get the class they ask for; for others `classOf` has to find it as one they serve as
    // staff.
    const selector: Selector = { classId: is(carers) ? classId : classOf(classId, 'staff')._id, msgType }
    return [records('StudentOther', selector)]
  }),
  studentotherMed: signedIn((context, id) => [records(CheckUps, { studentID: patientOf(context, id)._id })]),
}

/** By number or id. */
const studentNamed = ({ store }: Context, named: string, find = called) =>
  store.get(Students, named) ?? find(store, Students, 'studentID', named)

/**
 * A row names the class by its id, with or without the school's code. Where it names none it means the check-up of that day, in
 * whatever class that was entered, and otherwise one in the student's present class.
 */
function meantBy({ store }: Context, student: Student, { cls, date }: Partial<Row<'checkUps'>>) {
  const { _id: studentID, schoolID, currClasses } = student
  const day = date ?? today()
  const ofDay = store.find(CheckUps, { studentID }).filter(each => dayOf(each.observationDate) === day)
  // With the school's code S1, “5A-2026” is tried as it stands and then as “S1-5A-2026”. A class
  // that is named but not found gives undefined and doesn't fall back on the present class.
  const classId = cls
    ? (store.get(Classes, cls) ?? store.get(Classes, `${schoolID}-${cls}`))?._id
    : (ofDay[0]?.classId ?? mainAmong(currClasses)?.classId)
  // A check-up of the same day in another class isn't the known one, so such a row makes a new
  // check-up.
  return { day, classId, known: ofDay.find(each => each.classId === classId) }
}

export const sheets: Sheets = {
  checkUps: {
    who: keepers,
    // Built from the same student, class and day by which `load` finds its check-up, so two rows
    // with one key mean the same record. An unknown student gives no key.
    key(row, context) {
      const student = studentNamed(context, row.studentID, alike)
      if (!student) return undefined
      const { classId, day } = meantBy(context, student, row)
      return [student._id, classId, day].join(' ')
    },
    // A row goes into the check-up of the same student, class and day, where others may have entered what it doesn't say.
    load(context, { studentID: named, cls, date, ...findings }) {
      const student = found(studentNamed(context, named), `student ${named}`)
      const { day, known, ...meant } = meantBy(context, student, { cls, date })
      const classId = found(meant.classId, cls ? `class ${cls}` : `class for student ${named}`)
      // Asked here because the class may come from an earlier check-up or the student's present
      // class and not from the row.
      if (!keeps(context, { classId })) throw new Refused()
      const identity = { studentID: student._id, classId, schoolID: student.schoolID, observationDate: dateOf(day) }
      // A known check-up gets just the findings, since its identity is fixed. Loading the same row
      // twice therefore corrects one check-up instead of adding another.
      save(context, CheckUps, known, known ? findings : { ...identity, ...findings })
    },
    // The columns go out under the names that `load` reads, with the full id of the class, which
    // is what it tries first.
    rows: context =>
      context.store
        .find(CheckUps, { schoolID: context.school()._id })
        .filter(each => keeps(context, each))
        .map(each => ({
          ...each,
          studentID: each.stdId,
          name: each.studentName,
          cls: each.classId,
          date: each.observationDate,
        })),
  },
}
