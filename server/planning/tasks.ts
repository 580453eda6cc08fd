/*
 * Governs who may read, change and delete tasks, completes what is written, and tells those
 * concerned. Besides the rules for single fields, check guards the list of members, stamp fills in
 * names and signatures from the store and the asker, and inform compares the task with its former
 * state to send messages. tellOfTasks stands apart from writes to tasks and warns the others when
 * a responsible employee has left. The publications hand out the lists and single tasks.
 */
import dayjs from 'dayjs'
import { staff as staffRoles } from '../../contract/access.ts'
import { momentFormat } from '../../contract/days.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { Tasks } from '../../contract/planning/kinds.ts'
import { openTasks, ownTasks } from '../../contract/planning/openTasks.ts'
import { activeStatuses, type ToDo } from '../../contract/planning/todo.ts'
import { notify, usersOfEmployee } from '../core/outgoing/notify.ts'
import { inUse } from '../core/outgoing/presence.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, signedIn, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { writerOf } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'

const participantsOf = ({ creationId, primaryId, teamIds = [], infoIds = [] }: ToDo) =>
  [creationId ?? [], primaryId, teamIds, infoIds].flat()

/**
 * Compares ids only, in their order; a missing list counts as an empty one.
 */
const membersOf = ({ primaryId, teamIds = [], infoIds = [] }: ToDo) => JSON.stringify([primaryId, teamIds, infoIds])

const takesPart = ({ isEmployee }: Context, task: ToDo) => participantsOf(task).some(isEmployee)

const isInCharge = ({ isEmployee }: Context, task: ToDo) => isEmployee(task.creationId) || isEmployee(task.primaryId)

const content = ['shortDesc', 'longDesc', 'attachURLMulti', 'priority', 'todoBy'] as const
const members = [
  'primaryId',
  'primaryFId',
  'primaryName',
  'teamIds',
  'teamFIds',
  'teamNames',
  'infoIds',
  'infoFIds',
  'infoNames',
] as const
/**
 * The modi fields belong to progress, since signature takes a changed modiDt as the sign that
 * progress was written.
 */
const progress = ['status', 'statusDesc', 'statusURLMulti', 'modiDt', 'modiId', 'modiFId', 'modiUId', 'modiBy'] as const

export const rules = [
  rule(Tasks, {
    read: [{ who: 'signedIn', if: takesPart }],
    insert: staffRoles,
    update: [
      { who: staffRoles, if: takesPart, fields: progress },
      // A note answers the task as it stood.
      {
        who: staffRoles,
        if: (context, task) => takesPart(context, task) && !task.statusDesc,
        fields: [...content, ...members],
      },
      // Whoever has left is replaced none the less.
      {
        who: staffRoles,
        if: (context, task) => takesPart(context, task) && !context.everything.get(Employees, task.primaryId)?.status,
        fields: members,
      },
    ],
    remove: [{ who: staffRoles, if: isInCharge }],
    check(context, task, before) {
      // Judged by the task as it was, so nobody gets this right by making themselves responsible
      // in the same change.
      if (before && !isInCharge(context, before) && membersOf(task) !== membersOf(before))
        throw wrong('Only who made the task or is responsible for it can change who takes part.')
    },
    stamp: (context, task, before) => ({ ...withNames(context, task, before), ...signature(context, task, before) }),
    follow: inform,
  }),
]

/** The members' numbers and names, each in the place of its id. A deleted employee stays as the task knew them. */
function withNames({ store }: Context, task: ToDo, before: ToDo | undefined): Partial<ToDo> {
  const employee = (id: string) => {
    // The former task is asked only if the employee's record is gone; a new task has none, so an
    // unknown id is refused.
    const found = store.get(Employees, id) ?? (before && memberOf(before, id))
    if (!found) throw wrong(`There is no employee ${id}.`)
    return found
  }
  const { primaryId, teamIds = [], infoIds = [] } = task
  const [primary, team, informed] = [employee(primaryId), teamIds.map(employee), infoIds.map(employee)]
  return {
    primaryFId: primary.teacherID,
    primaryName: primary.teacherName,
    teamFIds: team.map(each => each.teacherID),
    teamNames: team.map(each => each.teacherName),
    infoFIds: informed.map(each => each.teacherID),
    infoNames: informed.map(each => each.teacherName),
  }
}

function memberOf(task: ToDo, id: string) {
  // The three lists line up: with one responsible, two in the team and one informed, the second of
  // the team is at index 2 in ids, numbers and names alike.
  const all = (part: 'Id' | 'FId' | 'Name') =>
    [task[`primary${part}`], task[`team${part}s`] ?? [], task[`info${part}s`] ?? []].flat()
  const index = all('Id').indexOf(id)
  return index < 0 ? undefined : { teacherID: all('FId')[index] ?? '', teacherName: all('Name')[index] ?? '' }
}

function signature(context: Context, task: ToDo, before: ToDo | undefined): Partial<ToDo> {
  const { user, employee } = writerOf(context)
  if (!employee) throw wrong('Only an employee can keep tasks.')
  const { key, id, name } = employee
  // Only that modiDt changed counts; the moment and the writer stored are set here, not taken from
  // the task.
  if (before && Number(task.modiDt ?? 0) !== Number(before.modiDt ?? 0))
    return { modiDt: new Date(), modiId: key, modiFId: id, modiUId: user._id, modiBy: name }
  // Any other change keeps the former signature. A new task starts Open whatever it was sent with.
  const { modiDt, modiId, modiFId, modiUId, modiBy }: Partial<ToDo> = before ?? {}
  const born = { createdDt: new Date(), creationId: key, creationFId: id, creationUId: user._id, creationBy: name }
  return { modiDt, modiId, modiFId, modiUId, modiBy, ...(!before && { ...born, status: 'Open' }) }
}

/**
 * Tells the others who take part: that they do, or no longer, how the task stands now, or that it is gone. What changes their work
 * reaches also those who aren't signed in, by way of its writer.
 */
function inform(context: Context, task: ToDo | undefined, before: ToDo | undefined) {
  const { asker, store, isEmployee } = context
  const { schoolId, shortDesc } = (task ?? before)!
  // Someone with two parts in a task is listed once, and the asker isn't told of their own change.
  const othersIn = (each: ToDo) => [...new Set(participantsOf(each))].filter(id => !isEmployee(id))
  const tellOfProgress = (employees: string[], text: string, isSeen = !!task) => {
    const id = isSeen ? task?._id : undefined
    const users = employees.flatMap(each => usersOfEmployee(store, each))
    notify(store, users, {
      schoolId,
      text,
      from: writerOf(context).employee?.name,
      opens: { page: 'tasks', record: id },
      about: id ? { cache: Tasks.cache, id } : undefined,
    })
  }
  // Employees with none of their users in use are named to the asker, but only those whose status
  // is still true.
  const tell = (employees: string[], text: string, isSeen?: boolean) => {
    tellOfProgress(employees, text, isSeen)
    const away = employees
      .filter(id => !inUse(store, usersOfEmployee(store, id)).length)
      .flatMap(id => store.find(Employees, { _id: id, status: true }))
    const names = away.map(each => each.teacherName).join(', ')
    if (names)
      notify(store, [asker.userId], { schoolId, text: `Please tell those who aren’t signed in (${names}): ${text}` })
  }
  const earlier = before ? othersIn(before) : []
  if (!task) return tell(earlier, `The task “${shortDesc}” has been deleted.`)
  const now = othersIn(task)
  // For a new task nobody is earlier, so everyone else is added and the messages for those staying
  // reach no one.
  const added = now.filter(id => !earlier.includes(id))
  const released = earlier.filter(id => !now.includes(id))
  tell(added, `You have a part in the task “${shortDesc}”.`)
  // The false leaves out the link to the task, which the released no longer take part in.
  tell(released, `You no longer have a part in the task “${shortDesc}”.`, false)
  const staying = now.filter(id => earlier.includes(id))
  // Dates are compared as numbers, since two Date objects for one moment are never equal.
  if (before && Number(task.todoBy) !== Number(before.todoBy))
    tell(staying, `The task “${shortDesc}” is now to be done by ${dayjs(task.todoBy).format(momentFormat)}.`)
  // A change of status comes before a change of the note, so a write that changes both sends one
  // message.
  if (task.status !== before?.status) tellOfProgress(staying, `The task “${shortDesc}” is now ${task.status}.`)
  else if (task.statusDesc !== before.statusDesc)
    tellOfProgress(staying, `The task “${shortDesc}” has a status update.`)
}

/** Whoever counts on an employee who has left has to find somebody else. */
export function tellOfTasks(store: Records, { _id, teacherName }: Teacher) {
  for (const task of store.find(Tasks, { primaryId: _id, status: { $in: [...activeStatuses] } })) {
    // The one who left is skipped; everyone else in the task is told, whether creator, team or
    // informed.
    const others = participantsOf(task).flatMap(id => (id === _id ? [] : usersOfEmployee(store, id)))
    notify(store, others, {
      schoolId: task.schoolId,
      text: `${teacherName}, who was responsible for the task “${task.shortDesc}”, has left the school.`,
      opens: { page: 'tasks' },
      about: { cache: Tasks.cache, id: task._id },
    })
  }
}

/**
 * Without a role the queries of the two lists are built from undefined.
 */
export const publications: Publishers = {
  todolist: signedIn(({ asker }) => [records(Tasks, ownTasks(asker.role?.alist?.addInfo))]),
  todolistdash: signedIn(({ asker }) => [records(Tasks, openTasks(asker.role?.alist?.addInfo))]),
  todoone: signedIn((_, _id) => [records(Tasks, { _id })]),
}
