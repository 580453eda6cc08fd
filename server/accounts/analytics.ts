/*
 * Draws for administrators how much the ids of a school are used: lines for each day, gauges for
 * each kind of holder, and stacked bars for each main class. All charts start from one call of
 * `usageIn`, whose members, active ids and classes are shared by the helpers inside the method. A
 * chart that would have nothing to measure is left undefined.
 */
import type { Frequency, Gauge } from '../../contract/accounts/ids.ts'
import { className } from '../../contract/classes/names.ts'
import { withYear } from '../../contract/classes/years.ts'
import { eachDay, formatDay, today } from '../../contract/days.ts'
import { countBy, share } from '../../contract/sums.ts'
import { columnGauge, datasetChart } from '../core/outgoing/charts.ts'
import { admin, type Handlers } from '../core/rights/access.ts'
import { daysUsed, firstOfLately, isParents, isStudents, lately, type Member, usageIn } from './members.ts'

/** How many of these ids were used on each day. */
function byDay(members: Member[]) {
  const first = firstOfLately()
  const counts = countBy(
    members.flatMap(each => daysUsed(each, first)),
    day => day,
    eachDay(first, today()),
  )
  // Days are counted before they are shortened to a label. The label has no year, so two days a
  // year apart would fall into one.
  return new Map([...counts].map(([day, count]) => [formatDay(day, 'DD-MMM'), count]))
}

const daily = (chartid: string, title: string, series: Parameters<typeof datasetChart>[1]): Frequency => ({
  chartid,
  data: datasetChart('line', series, { title }),
})

export const methods: Handlers = {
  usrAnalytics: admin(({ store }, school) => {
    const { members, active, classes } = usageIn(store, school)
    const isActive = (member: Member) => active.has(member)
    // The groups may overlap: a teacher whose child is at the school counts among the parents and
    // among the staff.
    const holding = (flag: 'student' | 'parent' | 'employee') => members.filter(each => each.role[flag])
    const [students, parents, employees] = [holding('student'), holding('parent'), holding('employee')]

    const gauge = (chartid: string, whose: string, ids: Member[]): Gauge | undefined => {
      if (!ids.length) return undefined
      const used = share(ids.filter(isActive).length, ids.length, 0)
      return { chartid, tdata: columnGauge(`${whose} ids used in ${lately} days`, used) }
    }

    const main = classes.filter(({ aClass }) => aClass.typeOfClass === 'Main')
    const all = main.map(each => each.aClass)
    const byClass = (chartid: string, whose: string, counted: (id: Member) => boolean): Frequency | undefined => {
      // The label is the key, so it has to differ between classes: of two alike, only the later
      // number would remain.
      const count = (counts: (ids: Member[]) => unknown) =>
        new Map(
          main.map(({ aClass, families }) => [
            withYear(className(aClass), aClass, all),
            families.filter(ids => counts(ids.filter(counted))).length,
          ]),
        )
      // Each student falls under exactly one of the three. With the families [used, unused],
      // [unused] and [], every row counts one: a single used id is enough for the first, and the
      // middle one needs at least one id.
      const series = {
        [`Used in ${lately} days`]: count(ids => ids.some(isActive)),
        'Not used': count(ids => ids.length && !ids.some(isActive)),
        'No id': count(ids => !ids.length),
      }
      const title = `Students of each class, by ${whose}`
      return main.length ? { chartid, data: datasetChart('bar', series, { title, stacked: true }) } : undefined
    }

    return {
      studentFreq: daily('studentFreq', 'Family ids used each day', {
        Parents: byDay(parents),
        Students: byDay(students),
      }),
      parentGauge: gauge('parentGauge', 'Parent', parents),
      studentGauge: gauge('studentGauge', 'Student', students),
      empFreq: daily('empFreq', 'Staff ids used each day', { Staff: byDay(employees) }),
      empGauge: gauge('empGauge', 'Staff', employees),
      classAFreq: byClass('classAFreq', 'any id of the family', () => true),
      classSFreq: byClass('classSFreq', 'their own id', isStudents),
      classPFreq: byClass('classPFreq', 'their parents’ id', isParents),
    }
  }),
}
