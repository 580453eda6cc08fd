import type { ComponentChildren, ComponentProps } from 'preact'
import { backToList } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import type { Asked } from '../../core/service/answers.ts'
import { Card, Page } from '../Page.tsx'
import { NotThere } from '../states.tsx'
import { DeleteMaster, EditMaster } from './buttons.tsx'
import { type Coded, type Master, recordsOf, useMasters } from './master.ts'

interface Props<T extends Coded> extends Omit<ComponentProps<typeof Page>, 'children' | 'actions'> {
  of: Master<T>
  /** Only for masters that aren't the school's own, which the screen subscribes itself. */
  asked?: Asked
  /** Names the button that changes it. */
  edit?: string
  /** What stands under its code. */
  children: (record: T) => ComponentChildren
}

/** The page of the master that was chosen in a `MasterList`. */
export function MasterDetail<T extends Coded>({ of, asked, edit = 'Update', children, ...page }: Props<T>) {
  const masters = useMasters(of.kind, asked)
  const record = recordsOf(of).find(each => each._id === state.record)
  if (!record)
    return (
      <Page {...page}>
        <NotThere of={masters} />
      </Page>
    )
  return (
    <Page key={record._id} {...page}>
      <div class="flex flex-wrap gap-2">
        <EditMaster of={of} record={record} label={edit} />
        <DeleteMaster of={of} record={record} after={backToList} />
      </div>
      <Card title={record.code}>{children(record)}</Card>
    </Page>
  )
}
