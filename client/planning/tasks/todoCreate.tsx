/*
 * Shows the form for a new task, with the fields of `taskForm`; school and the status Open are set
 * at the start, since the form has no fields for them.
 */
import { state } from '../../core/person/state.ts'
import { ToDo } from '../../core/service/caches.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Page } from '../../kit/Page.tsx'
import { taskForm } from './TaskParts.tsx'

export default function TodoCreate() {
  return (
    <Page title="To Do - Create">
      <RecordForm
        {...taskForm}
        looks={{ priority: { input: 'radio' } }}
        start={{ schoolId: state.school, status: 'Open' }}
        submit="Insert"
        save={task => ToDo.insert(task)}
      />
    </Page>
  )
}
