import { taskStatuses } from '../../../contract/planning/todo.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card } from '../../kit/Page.tsx'
import { TaskDetail, TaskPanel, updating } from './TaskParts.tsx'

const choices = taskStatuses.filter(status => status !== 'Archive')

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
            />
          </Card>
        </>
      )}
    </TaskPanel>
  )
}
