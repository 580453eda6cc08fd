import { choice, files, hidden, list, moment, record, required, rich, text } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

export const activeStatuses = ['Open', 'Started', 'ProgressAsPlanned', 'DelayAnticipated'] as const
export const taskStatuses = [...activeStatuses, 'Completed', 'Abandoned', 'Archive'] as const

const fromStaff = { input: 'search', choices: { pick: 'teachListKey' } } as const
const attachments = () => files('Any attachment?', { directive: 'otherLoad' })

/** Employees stand in a task with the ids of their records, and by the service with their ids in the school and their names. */
export const ToDoSchema = record({
  schoolId: required(text('', hidden)),
  shortDesc: required(text('Title')),
  longDesc: rich('Content', 200, { placeholder: 'To do Description..' }),
  attachURLMulti: attachments(),
  priority: required(choice('Priority', ['High', 'Medium', 'Normal'])),
  todoBy: required(moment('To be done by Date/Time')),
  status: required(choice('Status', taskStatuses)),
  /** How far it has come: one text, which is rewritten. */
  statusDesc: rich('Status', 200, { placeholder: 'Status update..' }),
  statusURLMulti: attachments(),
  primaryId: required(text('Primary Responsible', fromStaff)),
  primaryFId: text('', hidden),
  primaryName: text('', hidden),
  teamIds: list(text(), 'Team Members', fromStaff),
  teamFIds: list(text(), '', hidden),
  teamNames: list(text(), '', { ...hidden, repeats: true }),
  infoIds: list(text(), 'Inform Members', fromStaff),
  infoFIds: list(text(), '', hidden),
  infoNames: list(text(), '', { ...hidden, repeats: true }),
  createdDt: moment('', hidden),
  creationId: text('', hidden),
  creationFId: text('', hidden),
  creationUId: text('', hidden),
  creationBy: text('', hidden),
  /** Forms set it, and the service then signs the change. A change of the status alone goes unsigned. */
  modiDt: moment('', hidden),
  modiId: text('', hidden),
  modiFId: text('', hidden),
  modiUId: text('', hidden),
  modiBy: text('', hidden),
})

/** A task that employees share. */
export const Tasks = kind('ToDo', {}, 'schoolId', ToDoSchema)
export type ToDo = RecordOfKind<typeof Tasks>
