/*
 * Shows the form that changes a task; once progress has been noted, it offers only the
 * responsible, the team and the informed.
 */
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { TaskPanel, updating } from './TaskParts.tsx'

export default function TodoUpdate({ id }: { id: string }) {
  return (
    <TaskPanel title="To Do - Update" id={id}>
      {task => (
        <RecordForm {...updating(task)} {...(task.statusDesc && { fields: ['primaryId', 'teamIds', 'infoIds'] })} />
      )}
    </TaskPanel>
  )
}
