/*
 * Holds what the screens of a task have in common: the settings of its forms, its card, its full
 * text and the panel around it. A screen passes `TaskPanel` a function, which gets the task once
 * the cache has it; the forms spread `taskForm` or `updating` and override what differs.
 */
import type { ComponentChildren } from 'preact'
import { type ToDo as Task, ToDoSchema } from '../../../contract/planning/todo.ts'
import { ldate } from '../../core/school/helpers.ts'
import { ToDo } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Badge } from '../../kit/Badge.tsx'
import { RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { StoredFiles } from '../../kit/files/StoredFiles.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'

/** What the forms of a task share. */
export const taskForm = {
  schema: ToDoSchema,
  fields: ['shortDesc', 'longDesc', 'attachURLMulti', 'priority', 'todoBy', 'primaryId', 'teamIds', 'infoIds'],
  reset: 'Reset',
  done: 'Updated ',
} as const

/** The same for those that change one. */
export const updating = (task: Task) => ({
  ...taskForm,
  submit: 'Update',
  record: task,
  // A function, so that the time is taken when the form calls it and not when the panel is
  // rendered.
  stamp: () => ({ modiDt: new Date() }),
  save: (change: Parameters<typeof ToDo.update>[1]) => ToDo.update(task._id, change, task),
})

/**
 * Looked up by the stored priority, so the keys must match its values exactly.
 */
const tones = { High: 'bad', Medium: 'waiting', Normal: 'info' } as const

/**
 * The rows for team and informed depend on the ids, though they show the names: an empty list puts
 * `false` in place of the row.
 */
export const TaskCard = ({ of, actions }: { of: Task; actions?: ComponentChildren }) => (
  <RecordCard
    title={of.shortDesc}
    status={<Badge tone={tones[of.priority]}>{of.priority} Priority</Badge>}
    actions={actions}
  >
    <p class="text-base-content/70">to be done by {ldate(of.todoBy)}</p>
    <Details
      of={[
        ['Responsible:', of.primaryName],
        !!of.teamIds?.length && ['Team:', of.teamNames?.join(', ')],
        !!of.infoIds?.length && ['Informed:', of.infoNames?.join(', ')],
        ['Status:', of.status],
      ]}
    />
  </RecordCard>
)

/** All that a task says. */
export const TaskDetail = ({ of, actions }: { of: Task; actions?: ComponentChildren }) => (
  <>
    <TaskCard of={of} actions={actions} />
    {!!(of.longDesc || of.attachURLMulti?.length) && (
      <Card title="To be done:">
        <Html of={of.longDesc} />
        <StoredFiles files={of.attachURLMulti} />
      </Card>
    )}
    <Card title="Status Updates:">
      <Html of={of.statusDesc || 'No updates yet'} />
      <StoredFiles files={of.statusURLMulti} />
    </Card>
  </>
)

/** A side panel about one task. */
export function TaskPanel({
  title,
  id,
  children,
}: {
  title: string
  id: string
  children: (task: Task) => ComponentChildren
}) {
  const asked = useSubscription('todoone', id)
  // Read from the cache whatever the subscription has reached, so a task that a list has already
  // brought shows without waiting.
  const task = ToDo.findOne(id)
  return <Page title={title}>{task ? children(task) : <Missing of={asked} />}</Page>
}
