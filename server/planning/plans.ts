/*
 * Governs teaching plans from draft to final: who may read and write them, how their status,
 * sharing and progress change, and how they are reported and published. Status, share, progress
 * and delete calls first load the plan through one permission check, and share and progress also
 * need it to be final. Reports pick plans whose period overlaps a date range, whereas the class
 * publications pick them by starting date.
 */
import { isDeepStrictEqual } from 'node:util'
import { management, staff as staffRoles } from '../../contract/access.ts'
import { lackingOf } from '../../contract/check.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { leadsClass } from '../../contract/classes/stays.ts'
import { type Day, dateOf, dayAt, weekdayOf } from '../../contract/days.ts'
import { Plans } from '../../contract/planning/kinds.ts'
import { type Plan, type PlanRow, PlanSchema, periodOf, planTexts, sharedPlans } from '../../contract/planning/plans.ts'
import type { Selector } from '../../contract/query.ts'
import {
  type Context,
  type Handlers,
  managers,
  Refused,
  refuseFor,
  signedIn,
  staff,
  wrong,
} from '../core/rights/access.ts'
import { rule, servesClassOf } from '../core/rights/rules.ts'
import { type Acting, writerOf } from '../core/rights/writer.ts'
import { assertStill } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'

export const rules = [
  rule(Plans, {
    read: [
      {
        who: staffRoles,
        if: ({ isEmployee, opensClass }, plan) => isEmployee(plan.teacherId) || opensClass(plan.classId, 'staff'),
      },
      {
        who: 'signedIn',
        // Both conditions are needed: a shared plan that goes back to draft disappears for these
        // readers although its share flag stays set.
        if: ({ opensClass }, plan) => plan.status === 'final' && plan.share && opensClass(plan.classId),
      },
    ],
    insert: [{ who: staffRoles, if: servesClassOf }],
    update: [
      {
        who: staffRoles,
        if: ({ is, isEmployee }, plan) => isEmployee(plan.teacherId) || is(management),
        fields: [...planTexts, 'modiDt', 'modiId'],
      },
    ],
    // On insert there is no earlier plan, so the lock on final plans affects updates only. Texts
    // are compared by deep equality, so sending a final plan's texts back unchanged passes.
    check(_, plan, before) {
      if (before?.status === 'final' && planTexts.some(field => !isDeepStrictEqual(plan[field], before[field])))
        throw wrong('This plan is final. Change it to a draft first.')
      refuseFor(lackingOf(PlanSchema, plan))
      if (plan.planType === 'Weekly' && weekdayOf(plan.startMonday!) !== 1) throw wrong('Date has to be Monday')
    },
    // An update records only who changed the plan and when; author, class names and starting
    // status are set once, on insert.
    stamp: (context, plan, before) =>
      before ? { modiDt: new Date(), modiId: context.asker.userId } : drafted(context, context.classOf(plan.classId)),
  }),
]

/** What the service says of a new plan. */
export function drafted(acting: Acting, aClass: Classyear, at = new Date()) {
  const { user, employee } = writerOf(acting)
  // The plan's teacherId and teacherName come from the employee record, so a user without one
  // cannot be its author.
  if (!employee) throw wrong('Only an employee can write a plan.')
  return {
    teacherId: employee.key,
    teacherName: employee.name,
    classIdClass: aClass.class1,
    classIdSection: aClass.section,
    status: 'notStarted',
    share: undefined,
    progress: undefined,
    creationId: user._id,
    creationDt: at,
  } satisfies Partial<Plan>
}

/** The plan, for its author, for who leads its class and for the management. */
function managed({ store, asker, is, isEmployee }: Context, id: string) {
  const plan = store.need(Plans, id)
  // A class that is not found is replaced by an empty object, so the author and the management can
  // still be recognised below.
  const leads = leadsClass(store.get(Classes, plan.classId) ?? {}, asker.role?.alist?.addInfo?.empIdf)
  if (!isEmployee(plan.teacherId) && !leads && !is(management)) throw new Refused()
  return plan
}

/**
 * Permission comes first, then the final status, then the comparison with what the caller last
 * saw; nothing is written unless all three pass. Only the progress call supplies that earlier
 * state.
 */
function changeFinal(
  context: Context,
  id: string,
  set: Pick<Plan, 'share' | 'progress'>,
  was?: Record<string, unknown>,
) {
  const plan = managed(context, id)
  if (plan.status !== 'final') throw wrong('This plan is a draft. Make it final first.')
  assertStill(context, plan, was, { ...plan, ...set })
  context.store.update(Plans, id, { set })
}

function plansIn({ store }: Context, selector: Selector<Plan>, from: Day, to: Day) {
  if (from && to && to < from) throw wrong('Date To can’t be before Date From')
  const rlist = store
    .find(Plans, selector, { sort: { creationDt: -1 } })
    .filter(plan => {
      const period = periodOf(plan)
      // Overlap is enough, and both ends count: a plan running from the 4th to the 10th is listed
      // for a range starting on the 10th, but not for one starting on the 11th. Without an end
      // date the range stays open.
      return period.to >= from && (!to || period.from <= to)
    })
    .map(rowOf)
  return { rlist }
}

/**
 * Copies just the report's columns; a new plan's undefined share becomes false.
 */
function rowOf(plan: Plan): PlanRow {
  const { classIdClass, classIdSection, planType, teacherName, subject } = plan
  const { startMonth, startMonday, status, share, progress } = plan
  return {
    classIdClass,
    classIdSection,
    planType,
    teacherName,
    subject,
    startMonth,
    startMonday,
    status,
    share: !!share,
    progress,
  }
}

/**
 * The status and share toggles start from the value the user was shown, not the stored one, so
 * repeating a call from the same screen gives the same result instead of flipping back. Shown
 * 'final' leads to 'notStarted', and anything else to 'final'.
 */
export const methods: Handlers = {
  planStatusChg: staff((context, id, _school, shown) => {
    const { _id } = managed(context, id)
    context.store.update(Plans, _id, { set: { status: shown === 'final' ? 'notStarted' : 'final' } })
  }),
  planShareChg: staff((context, id, _school, shown) => changeFinal(context, id, { share: !shown })),
  planProgressChg: staff((context, id, _school, progress, was) => changeFinal(context, id, { progress }, was)),
  planDelete: staff((context, id) => context.store.remove(Plans, managed(context, id)._id)),

  repTabularClassPlanData: staff((context, _school, classId, from, to) => {
    if (!classId) throw wrong('Choose a class first.')
    // Filters by the id of the class that was opened for staff, not by the raw argument.
    return plansIn(context, { classId: context.classOf(classId, 'staff')._id }, from, to)
  }),
  repTabularSklClassPlanData: managers((context, schoolId, from, to) => plansIn(context, { schoolId }, from, to)),
}

const between = (from: Date, to: Date) => ({ $gte: dateOf(dayAt(from)), $lte: dateOf(dayAt(to)) })

/**
 * The order of the four dates matters, because callers spread them in: weeks first, then months.
 * Only the start of a plan counts: with weekFrom on Wednesday 6 March 2024, a weekly plan starting
 * Monday 4 March is left out.
 */
const beginning = (...[weekFrom, weekTo, monthFrom, monthTo]: [Date, Date, Date, Date]): Selector<Plan> => ({
  $or: [
    { planType: 'Weekly', startMonday: between(weekFrom, weekTo) },
    { planType: 'Monthly', startMonth: between(monthFrom, monthTo) },
  ],
})

/**
 * The student publication adds the shared-plan conditions to its selector and opens the class
 * without the 'staff' argument that the class publication passes.
 */
export const publications: Publishers = {
  planTeacher: staff((_, teacherId) => [records(Plans, { teacherId })]),
  planStudent: signedIn(({ classOf }, classId, ...window) => [
    records(Plans, { classId: classOf(classId)._id, ...sharedPlans, ...beginning(...window) }),
  ]),
  planClass: staff(({ classOf }, classId, ...window) => [
    records(Plans, { classId: classOf(classId, 'staff')._id, ...beginning(...window) }),
  ]),
}
