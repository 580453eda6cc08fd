import { addDays, addMonths, type Day, dayOf, daysBetween, monthOf, weekdayOf } from '../days.ts'
import { choice, day, hidden, moment, record, required, rich, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

export const progresses = [
  { value: 'onTarget', label: 'On Target' },
  { value: 'aheadOfPlan', label: 'Ahead of Plan' },
  { value: 'lagging', label: 'Lagging' },
  { value: 'completed', label: 'Completed' },
] as const

const weekly = { when: { planType: 'Weekly' } }
const monthly = { when: { planType: 'Monthly' } }

export const PlanSchema = record({
  schoolId: required(text('School Id', hidden)),
  /** The id of the author's employee record. */
  teacherId: text('Teacher Id', hidden),
  teacherName: text('Teacher Name', hidden),
  classId: required(text('Class Id', { input: 'select', missing: 'Class Id has to be entered' })),
  classIdClass: text('Class Id Class', hidden),
  classIdSection: text('Class Id Section', hidden),
  planType: required(choice('Weekly/Monthly', ['Weekly', 'Monthly'])),
  startMonday: day('Starting Monday', { ...weekly, missing: 'Date has to be entered' }),
  subject: required(
    text('Subject(Enter subject Name or Enter ALL for all subjects)', {
      when: { planType: { $in: ['Weekly', 'Monthly'] } },
      missing: 'You can enter ALL or specific subject name',
    }),
  ),
  startMonth: day('Starting Month(MM-YYYY)', { ...monthly, missing: 'Month has to be entered' }),
  monDay: rich('Monday Plan', 200, weekly),
  tueDay: rich('Tuesday Plan', 200, weekly),
  wedDay: rich('Wednesday Plan', 200, weekly),
  thuDay: rich('Thursday Plan', 200, weekly),
  friDay: rich('Friday Plan', 200, weekly),
  satDay: rich('Saturday Plan', 200, weekly),
  sunDay: rich('Sunday Plan', 200, weekly),
  monthPlan: rich('Monthly Plan', 400, monthly),
  progress: choice('Progress', progresses, hidden),
  /** "notStarted" is a draft. */
  status: choice('Status', ['notStarted', 'final'], hidden),
  share: yesNo('', hidden),
  creationDt: moment('Creation Date', hidden),
  creationId: text('', hidden),
  modiDt: moment('Modification Date', hidden),
  modiId: text('', hidden),
})

/** What a teacher means to cover with a class in a week or a month. */
export const Plans = kind('Classplan', {}, 'schoolId', PlanSchema)
export type Plan = RecordOfKind<typeof Plans>

export const planTexts = ['monDay', 'tueDay', 'wedDay', 'thuDay', 'friDay', 'satDay', 'sunDay', 'monthPlan'] as const

/** Which plans the class gets to see. */
export const sharedPlans = { status: 'final', share: true } as const

type Dated = Pick<Plan, 'planType' | 'startMonday' | 'startMonth'>

/** The Sunday on which the week of a day begins. */
export const weekOf = (day: Day) => addDays(day, -weekdayOf(day))

/** A plan's first and last day. A week ends on its Saturday. */
export function periodOf({ planType, startMonday, startMonth }: Dated): { from: Day; to: Day } {
  if (planType === 'Weekly') return { from: dayOf(startMonday!), to: addDays(weekOf(dayOf(startMonday!)), 6) }
  return { from: dayOf(startMonth!), to: addDays(addMonths(monthOf(startMonth!), 1), -1) }
}

/** How many weeks or months from the present one a plan lies; negative in the past. */
export function periodsAway(plan: Dated, today: Day) {
  const { from } = periodOf(plan)
  if (plan.planType === 'Weekly') return daysBetween(weekOf(today), weekOf(from)) / 7
  const months = (day: Day) => Number(day.slice(0, 4)) * 12 + Number(day.slice(5, 7))
  return months(from) - months(today)
}

/** A line of the lists of plans. */
export type PlanRow = Dated &
  Pick<Plan, 'classIdClass' | 'classIdSection' | 'teacherName' | 'subject' | 'status' | 'share' | 'progress'>
