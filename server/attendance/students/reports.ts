/*
 * Answers the calls for attendance reports. Most handlers build a Register for the period, which
 * checks the asker's rights and gathers the roll calls once, and then hand it to a function below
 * that shapes it into sections, totals or grids. The yearly overview takes the roll calls of the
 * main classes directly instead. Days of absence come from absences, which holds a share per
 * student and day, whereas headcounts and grids come from the marks of each lesson.
 */
import type { Mark } from '../../../contract/attendance/calls.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import {
  type AttendanceGrid,
  type DateSection,
  gridMarks,
  type Headcount,
  type TotalsBlock,
} from '../../../contract/attendance/reports.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import {
  type AnyDay,
  addDays,
  addMonths,
  type Day,
  dayOf,
  daysBetween,
  eachDay,
  eachMonth,
  formatDay,
  monthOf,
  today,
} from '../../../contract/days.ts'
import { groupBy, measure, rounded, sum } from '../../../contract/sums.ts'
import { type Handlers, only, staff, wrong } from '../../core/rights/access.ts'
import { absences } from './absence.ts'
import { Register } from './register.ts'
import { chosen, mainRollCalls } from './rollCalls.ts'

const office = only(studentOffice)

/** The report of missed attendance has a line for every day. */
const mostDays = 2 * 366

/**
 * Handlers under staff rely on the Register for the finer check: without a class id it refuses
 * whoever isn't of the student office, and with one it looks the class up for that person.
 */
export const methods: Handlers = {
  schlAbs: office(({ store, school }) => {
    // Eleven months back plus the present one makes twelve: asked in June, the report starts with
    // July of the year before.
    const since = monthOf(addMonths(today(), -11))
    const rollCalls = mainRollCalls(store, school()._id).filter(rollCall => dayOf(rollCall.createdDt) >= since)
    // Sorting is more than looks: the first entry decides in which month the monthly figures
    // begin.
    const days = [...absences(store, rollCalls)]
      .map(([day, missed]) => ({ day, count: rounded(sum([...missed.values()], share => share)) }))
      .sort((a, b) => a.day.localeCompare(b.day))
    // Without absences there is no first month, so the monthly list stays empty. The daily one
    // starts after the day 30 days ago, which makes 30 days with today, and it is filtered before
    // formatting because the short form has no year to compare.
    return {
      mnt1: days[0] ? [...byMonth(days, days[0].day)].map(([month, count]) => ({ month, count })) : [],
      day1: days
        .filter(({ day }) => day > addDays(today(), -30))
        .map(({ day, count }) => ({ day: formatDay(day, 'DD-MMM'), count })),
    }
  }),

  schlAbs2: office((context, _school, from, to) => {
    const last = daysBetween(today(), to) > 0 ? today() : to
    // Checked before the Register is built, so that an overlong period costs no reading of roll
    // calls.
    if (daysBetween(from, last) > mostDays) throw wrong('This report can cover two years at most.')
    const register = new Register(context, from, to)
    const dates = register.byDate()
    // A day on which no class took attendance gives an empty set: presence is false, and nothing
    // is missed either, as isDue needs others to have taken it that day.
    const rDet = eachDay(from, last).map(day => {
      const given = new Set(dates.get(day)?.map(rollCall => rollCall.classId))
      return {
        aDate: formatDay(day),
        presence: given.size > 0,
        given: register.classes.filter(aClass => given.has(aClass._id)).map(register.nameOf),
        missed: register.classes
          .filter(aClass => !given.has(aClass._id) && register.isDue(aClass, day))
          .map(register.nameOf),
      }
    })
    return { clsMaster: register.classes.map(register.nameOf), rDet }
  }),

  schlAbs4: staff((context, _school, from, to, classWise, dateWise, summary, classId) => {
    const register = new Register(context, from, to, classId)
    // Spreading a false flag adds nothing, so a section that wasn't asked for is absent from the
    // answer, not empty.
    return {
      ...register.period,
      ...(classWise && { absDetail2: byClass(register) }),
      ...(dateWise && { absDetail3: byDate(register) }),
      ...(summary && { absDetail4: byDate(register) }),
    }
  }),

  schlAbs5: staff((context, _school, from, to, classOrFlag) => {
    // The same argument carries either a class id or a flag; only a string chooses one class, and
    // anything else means the whole school.
    const classId = typeof classOrFlag === 'string' ? classOrFlag : undefined
    const register = new Register(context, from, to, classId)
    return { ...register.period, ...(classId ? { absDetail2: byStudent(register) } : { absDetail5: totals(register) }) }
  }),

  schlAbs6: staff((context, _school, from, to, classId) => grids(new Register(context, from, to, classId))),
}

/** Days of absence, however many lessons were missed; from the month of the first to the present one. */
export function byMonth(days: { day: Day; count: number }[], first: AnyDay) {
  const months = groupBy(days, ({ day }) => monthOf(day), eachMonth(first, today()))
  // The year in the label keeps the same month of two years apart; with equal keys the Map would
  // retain only the later one.
  return new Map([...months].map(([month, own]) => [formatDay(month, 'MMM YY'), rounded(sum(own, each => each.count))]))
}

const classTypesOf = (rollCalls: ClassAbsenceDay[]) =>
  [...new Set(rollCalls.map(rollCall => chosen(rollCall.classType)))].filter(Boolean).join(', ')

/**
 * The register's rowOf, like its nameOf and lessonOf, is passed on without its object. That works
 * because they are arrow functions or closures; as ordinary methods they would lose their
 * register.
 */
const byClass = (register: Register) =>
  register.byClass().map(([of, rollCalls]) => ({
    className: register.titleOf(of),
    class: register.nameOf(of),
    classType: classTypesOf(rollCalls),
    details: rollCalls.map(register.rowOf),
  }))

const byDate = (register: Register): DateSection[] =>
  [...register.byDate()].map(([day, rollCalls]) => ({ Date: formatDay(day), details: rollCalls.map(register.rowOf) }))

/**
 * Everyone on a roll call gets a line, also those never absent, whose count is 0. Shares are added
 * up before rounding, so that small differences don't pile up over the days.
 */
function byStudent(register: Register) {
  const days = [...register.absences().values()]
  return register.studentsIn(register.rollCalls).map(({ _id, studentID, studentName }) => ({
    studentID,
    studentName,
    count: rounded(sum(days, missed => missed.get(_id))),
  }))
}

const totals = (register: Register) =>
  [...register.byDate()].map(([day, rollCalls]) => {
    // Taken over the whole day, not per lesson: a class that has called any lesson isn't missing,
    // while one that has called none appears under each lesson of that day.
    const taking = new Set(rollCalls.map(rollCall => rollCall.classId))
    const missing = register.classes.filter(aClass => !taking.has(aClass._id) && register.isDue(aClass, day))
    return {
      dt: formatDay(day),
      data: [...groupBy(rollCalls, register.lessonOf)].map(([lesson, own]) =>
        totalsOf(register, day, lesson, own, missing),
      ),
    }
  })

/** The figures of one lesson, with the classes that have taken no attendance at all on that day. */
function totalsOf(
  register: Register,
  day: Day,
  subject: string,
  rollCalls: ClassAbsenceDay[],
  missing: Classyear[],
): TotalsBlock {
  // A class with this lesson is counted from its marks, and one that is missing all day from its
  // expected roll. A class that took only other lessons that day is left out here.
  const datasub = register.classes.flatMap(aClass => {
    const rollCall = rollCalls.find(each => each.classId === aClass._id)
    if (!rollCall && !missing.includes(aClass)) return []
    const headcount = rollCall ? register.headcountOf(rollCall.marks) : register.rollOf(aClass, day)
    return {
      data: { ...headcount, className: register.titleOf(aClass), take: rollCall ? 1 : 0 },
      subject,
      classType: chosen(rollCall?.classType),
    }
  })
  // As take is 1 or 0, its sum is a number of classes: 1, 0 and 1 give two that took attendance
  // and one that didn't. The count figure sums absent children instead.
  const all = (figure: keyof Headcount | 'take') => sum(datasub, ({ data }) => data[figure])
  return {
    dt: formatDay(day),
    subject,
    classType: classTypesOf(rollCalls),
    datasub,
    dataTotal: {
      ncls: datasub.length,
      nclsp: all('take'),
      nclsn: datasub.length - all('take'),
      nfemale: all('female'),
      nmale: all('male'),
      nother: all('other'),
      nfemalep: all('pfemale'),
      nmalep: all('pmale'),
      notherp: all('pother'),
      nfemalea: all('afemale'),
      nmalea: all('amale'),
      nothera: all('aother'),
      ntot: all('total'),
      nclsa: all('count'),
      nerr: all('err'),
    },
  }
}

function grids(register: Register): AttendanceGrid[] {
  // All classes have the same days, and writing one takes longer than counting it.
  const written = measure(register.byDate(), rollCalls => formatDay(rollCalls[0]!.createdDt, 'DD MMM'))
  // One grid for each lesson of a class. Its roll calls come from the same register as the written
  // dates, so each date is found.
  return register.byClass().flatMap(([of, rollCalls]) =>
    [...groupBy(rollCalls, register.lessonOf)].map(([subject, own]) => ({
      cls: register.titleOf(of),
      subject,
      dt: ['ID', 'Name', ...own.map(rollCall => written.get(dayOf(rollCall.createdDt))!)],
      stdl: linesOf(register, own),
    })),
  )
}

function linesOf(register: Register, rollCalls: ClassAbsenceDay[]) {
  // A child who isn't on one of the roll calls keeps null there, which differs from absent. The
  // spread below copies this row for each child, so filling one line leaves the others alone.
  const unmarked = rollCalls.map(() => null)
  const lines = new Map<string, AttendanceGrid['stdl'][number]>(
    register.studentsIn(rollCalls).map(each => [each._id, [each.studentID, each.studentName, ...unmarked]]),
  )
  // The first two cells are ID and name, so the third roll call, index 2, lands in cell 4. Each
  // mark finds its line because the lines were made from these same roll calls.
  for (const [index, { marks }] of rollCalls.entries())
    for (const mark of marks) lines.get(mark._id)![index + 2] = cellOf(mark)
  return [...lines.values()]
}

/**
 * Presence is looked at first, so a notice counts only for a child who isn't there.
 */
function cellOf({ checked, checkedN }: Mark) {
  if (checked) return gridMarks.present
  return checkedN ? gridMarks.notified : gridMarks.absent
}
