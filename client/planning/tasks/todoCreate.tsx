import { ToDo } from '../../core/caches.ts'
import { state } from '../../core/state.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Page } from '../../kit/Page.tsx'
import { taskForm } from './TaskParts.tsx'

export default function TodoCreate() {
  return (
    <Page title="To Do - Create">
      <RecordForm
        {...taskForm}
        looks={{ priority: { input: 'radio' } }}
        start={{ schoolId: state.sklweb, status: 'Open' }}
        submit="Insert"
        save={task => ToDo.insert(task)}
      />
    </Page>
  )
}
