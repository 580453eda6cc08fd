/*
 * Lists the tasks of the signed-in person under two tabs, active and closed, in the order chosen
 * above them. The cards come from the cache, which the subscription for the school fills, and
 * their buttons open the side panels that show or change a task. The staff list is refreshed
 * alongside, because `isForsaken` judges by it whether a task may still be edited.
 */
import { useSignal } from '@preact/signals'
import { ListTodo, Plus } from 'lucide-preact'
import { useEffect } from 'preact/hooks'
import { ownTasks } from '../../../contract/planning/openTasks.ts'
import { activeStatuses, type ToDo as Task } from '../../../contract/planning/todo.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ownLists } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { isFresh, pickList, refreshPickList } from '../../core/school/pickLists.ts'
import { ToDo } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { toast } from '../../core/work/notices.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { Button } from '../../kit/Button.tsx'
import { Cards } from '../../kit/Cards.tsx'
import { Page } from '../../kit/Page.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { TaskCard } from './TaskParts.tsx'

/** The priorities happen to stand in the order of the alphabet. */
const orders = [
  { label: 'Sort by Date', sort: { todoBy: 1, priority: 1 } },
  { label: 'Sort by Priority', sort: { priority: 1, todoBy: 1 } },
] as const

function refreshStaff() {
  // A fresh list is left alone, so the notice appears only after a real refresh.
  if (isFresh('teachListKey')) return
  refreshPickList('teachListKey').then(
    () => toast.info('Staff list updated'),
    error => console.warn('The kept staff list stays:', error),
  )
}

export default function TodoList() {
  const asked = useSubscription('todolist', state.school)
  useEffect(refreshStaff, [])
  // News of a task that was given up lead to it, and no list does.
  const told = ToDo.findOne({ _id: state.record, status: { $nin: [...activeStatuses, 'Completed'] } })
  // The type is spelled out because `orders[0]` alone would narrow the signal to the first entry,
  // and the second could not be assigned.
  const order = useSignal<(typeof orders)[number]>(orders[0])
  const tasks = (statuses: readonly Task['status'][]) => (
    <Cards
      of={ToDo.find({ ...ownTasks(ownLists()), status: { $in: [...statuses] } }, { sort: order.value.sort })}
      asked={asked}
    >
      {task => <TaskCard of={task} actions={<Actions of={task} />} />}
    </Cards>
  )
  // A task named by `state.record` is shown wherever it stands: a completed one makes Closed the
  // first tab, one given up is put above the tabs through `told`.
  return (
    <Page
      title="To Do list"
      icon={ListTodo}
      actions={<FaceButton label="Add" icon={Plus} onClick={() => slidePanel.showPanel('todoCreate')} />}
    >
      {told && <TaskCard of={told} actions={<Actions of={told} />} />}
      <div class="flex flex-wrap gap-2">
        {orders.map(each => (
          <Button
            key={each.label}
            look={each === order.value ? 'soft' : 'ghost'}
            aria-pressed={each === order.value}
            onClick={() => (order.value = each)}
          >
            {each.label}
          </Button>
        ))}
      </div>
      <Tabs
        first={ToDo.findOne({ _id: state.record, status: 'Completed' }) && 'Closed'}
        tabs={[
          ['Active', () => tasks(activeStatuses)],
          ['Closed', () => tasks(['Completed'])],
        ]}
      />
    </Page>
  )
}

/** Whether the responsible has left the school: then somebody else can be, whatever has been noted. */
function isForsaken({ primaryId }: Task) {
  const staff = pickList('teachListKey')
  // An empty list proves nothing, so nobody counts as gone then. With `primaryId` e7, the list e1,
  // e7 gives false, e1 alone gives true, and an empty one gives false.
  return staff.length > 0 && !staff.some(each => each.value === primaryId)
}

function Actions({ of }: { of: Task }) {
  const { _id: id, status } = of
  const edit = () =>
    of.statusDesc && !isForsaken(of) ? toast.error('Not Allowed') : slidePanel.showPanel('todoUpdate', { id })
  const face = { look: 'ghost', class: 'text-primary' } as const
  return (
    <>
      <FaceButton {...face} label="Info" onClick={() => slidePanel.showPanel('todoInfo', { id })} />
      {status !== 'Completed' && (
        <>
          <FaceButton {...face} label="Edit" onClick={edit} />
          <FaceButton {...face} label="Updt Status" onClick={() => slidePanel.showPanel('todoUpdateStatus', { id })} />
        </>
      )}
    </>
  )
}
