/*
 * Shows one task in the side panel, with buttons to delete it or to change its status. Both
 * buttons ask first, act on the cache and then close the panel.
 */
import { type ToDo as Task, taskStatuses } from '../../../contract/planning/todo.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ownEmployee } from '../../core/person/own.ts'
import { ToDo } from '../../core/service/caches.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton } from '../../kit/ActionButton.tsx'
import { TaskDetail, TaskPanel } from './TaskParts.tsx'

export default function TodoInfo({ id }: { id: string }) {
  return (
    <TaskPanel title="To Do - Info" id={id}>
      {task => <TaskDetail of={task} actions={<Actions of={task} />} />}
    </TaskPanel>
  )
}

/**
 * Open is left out of the choices, so a task can't be put back to it from here.
 */
const askStatus = asking.radio(
  'Are you sure?',
  taskStatuses.filter(status => status !== 'Open').map(value => ({ value, label: value })),
  {
    text: 'You are changing Status. All participants will also be informed!',
    confirm: 'Yes, change status!',
    missing: 'You need to give progress status!',
  },
)

const close = () => slidePanel.closePanel()

function Actions({ of }: { of: Task }) {
  const { _id, creationId, primaryId } = of
  // Only the one who created the task and the one responsible get the delete button. Anybody else
  // who opens the panel sees just the change of status.
  const employee = ownEmployee()
  return (
    <>
      {[creationId, primaryId].includes(employee) && (
        <DeleteButton
          warning="Use Status Change if possible. You should not delete if there are notes. You will not be able to recover this. All participants will also be informed!"
          run={() => ToDo.remove(_id)}
          done="It has been deleted."
          after={close}
        />
      )}
      <ActionButton
        label="Change Status"
        look="ghost"
        ask={askStatus}
        run={status => ToDo.update(_id, { set: { status } }, of)}
        done={['Changed!', 'Status has been changed.']}
        after={close}
      />
    </>
  )
}
