import { staff } from '../../contract/access.ts'
import { className, servingIn } from '../../contract/classes/classyear.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { TeachingSlots, TimetablePeriods } from '../../contract/planning/kinds.ts'
import { isGiven, periodDays, periodProblem, type TimetablePeriod } from '../../contract/planning/timetable.ts'
import type { Records } from '../core/records/records.ts'
import { refuseFor, signedIn, wrong } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { created } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'

export const rules = [
  rule(TimetablePeriods, {
    read: [
      { who: staff, if: ({ opensClass }, period) => opensClass(period.eventFor, 'staff') },
      {
        who: 'signedIn',
        if: (context, { eventFor }) => context.opensClass(eventFor) && finds(context, 'timetable', eventFor),
      },
    ],
    write: [{ who: staff, if: ({ opensClass }, period) => opensClass(period.eventFor, 'staff') }],
    fixed: ['eventFor', 'creationId', 'creationBy', 'creationDate'],
    check({ classOf }, period, before) {
      refuseFor(periodProblem(period))
      const aClass = classOf(period.eventFor)
      for (const { teacher } of periodDays) {
        const id = period[teacher]
        if (isGiven(id) && id !== before?.[teacher] && !servingIn(aClass).some(each => each.teacherID === id))
          throw wrong(`${id} is no teacher of ${className(aClass)}.`)
      }
    },
    stamp: (context, period, before) => ({
      ...(!before && created(context)),
      ...Object.fromEntries(periodDays.map(({ teacher }) => [teacher, period[teacher] ?? 'NA'])),
    }),
    follow: ({ store }, period, before) => deriveLessons(store, (period ?? before)!._id, period),
  }),

  rule(TeachingSlots, { read: [{ who: 'signedIn', if: ({ isEmployee }, slot) => isEmployee(slot.teacherId) }] }),
]

export const publications: Publishers = {
  timetable: signedIn(({ classOf }, classId) => [records(TimetablePeriods, { eventFor: classOf(classId)._id })]),
}

/** Brings the teachers' lessons in line with a period as it is now, or with its being gone. */
function deriveLessons(store: Records, periodId: string, period: TimetablePeriod | undefined) {
  for (const { day, subject: subjectOn, teacher: teacherOn } of periodDays) {
    const _id = `${periodId}-${day}`
    const subject = period?.[subjectOn]
    // Also of who is out of the class for now: the lessons show to those who are in it.
    const teacherId = store.get(Employees, `${period?.eventSchool}-${period?.[teacherOn]}`)?._id
    if (period && teacherId && isGiven(subject))
      store.put(TeachingSlots, {
        _id,
        schoolId: period.eventSchool,
        classId: period.eventFor,
        teacherId,
        subject,
        day,
        sDt: period.eventStart,
        eDt: period.eventEnd,
        sTime: period.eventStartTime,
        eTime: period.eventEndTime,
      })
    else if (store.get(TeachingSlots, _id)) store.remove(TeachingSlots, _id)
  }
}
