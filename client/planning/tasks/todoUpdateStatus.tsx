/*
 * Shows a task in full and below it the form for its status, the notes on it and their files.
 */
import { taskStatuses } from '../../../contract/planning/todo.ts'
import { asking } from '../../core/work/actions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card } from '../../kit/Page.tsx'
import { TaskDetail, TaskPanel, updating } from './TaskParts.tsx'

const choices = taskStatuses.filter(status => status !== 'Archive')

/**
 * Asked only when the status turns to Abandoned. A task that already was Abandoned can get further
 * notes without it, since `ask` compares with the record before the change.
 */
const givesUp = asking.sure('Nobody will find this task in a list any more.', 'Yes, give it up!', 'Abandoned?')

export default function TodoUpdateStatus({ id }: { id: string }) {
  return (
    <TaskPanel title="To Do - Status Update" id={id}>
      {task => (
        <>
          <TaskDetail of={task} />
          <Card title="Update Status:">
            <RecordForm
              {...updating(task)}
              fields={['status', 'statusDesc', 'statusURLMulti']}
              looks={{ status: { choices } }}
              ask={({ status }, before) => status === 'Abandoned' && status !== before.status && givesUp}
            />
          </Card>
        </>
      )}
    </TaskPanel>
  )
}
