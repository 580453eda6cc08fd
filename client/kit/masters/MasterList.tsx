import { ChevronRight, Eye, FileSpreadsheet } from 'lucide-preact'
import type { ComponentChildren, ComponentProps } from 'preact'
import { linkTo } from '../../core/navigation/addresses.ts'
import type { Asked } from '../../core/service/answers.ts'
import { Cards, RecordCard } from '../Cards.tsx'
import { DialogButton } from '../DialogButton.tsx'
import { Card, Page } from '../Page.tsx'
import { Missing } from '../states.tsx'
import { Table } from '../Table.tsx'
import { AddMaster, DeleteMaster, EditMaster } from './buttons.tsx'
import { type Coded, type Master, recordsOf, useMasters } from './master.ts'

interface Props<T extends Coded> extends Omit<ComponentProps<typeof Page>, 'children'> {
  of: Master<T>
  /** Only for masters that aren't the school's own, which the screen subscribes itself. */
  asked?: Asked
  /** Names the button that creates one. */
  add?: string
  /** The address at which many are loaded from a sheet. */
  load?: string
  /** Where they don't stand in the order in which they came. */
  order?: (one: T, other: T) => number
  /** What "Select" opens: a dialog, or the `MasterDetail` at an address, which then is where one is changed. */
  view?: { title: string; show: (record: T) => ComponentChildren }
  detail?: { href: string; label?: string }
}

/** What a card shows under the code, or the columns of a table. */
type Drawn<T> = { card: (record: T) => ComponentChildren } | { columns: ComponentProps<typeof Table<T>>['columns'] }

/** The page on which a list of masters is kept: create, change, view and delete, with the rules for codes. */
export function MasterList<T extends Coded>(props: Props<T> & Drawn<T>) {
  const { of, title, icon, classMenu, about, add = 'Add', load, order, actions } = props
  const asked = useMasters(of.kind, props.asked)
  const arrived = !asked.busy && !asked.error
  const records = order ? recordsOf(of).toSorted(order) : recordsOf(of)
  return (
    <Page
      title={title}
      icon={icon}
      classMenu={classMenu}
      about={about}
      actions={<AddMaster of={of} label={add} disabled={!arrived} />}
    >
      <div class="flex flex-wrap gap-2 empty:hidden">
        {load && (
          <a class="btn btn-soft" href={load}>
            <FileSpreadsheet size={18} /> Load in Excel format
          </a>
        )}
        {actions}
      </div>
      {arrived && records.length ? <Records list={props} records={records} /> : <Missing of={asked}>No Data</Missing>}
    </Page>
  )
}

function Records<T extends Coded>({ list, records }: { list: Props<T> & Drawn<T>; records: T[] }) {
  if ('card' in list)
    return (
      <Cards of={records} asked={[]}>
        {record => (
          <RecordCard title={record.code} actions={<Actions list={list} record={record} />}>
            {list.card(record)}
          </RecordCard>
        )}
      </Cards>
    )
  const actions = (record: T) => (
    <div class="-mx-2 flex">
      <Actions list={list} record={record} bare />
    </div>
  )
  return (
    <Card>
      <Table rows={records} keyOf={record => record._id} columns={[...list.columns, ['Actions', actions]]} />
    </Card>
  )
}

function Actions<T extends Coded>({ list, record, bare }: { list: Props<T>; record: T; bare?: boolean }) {
  const { of, view, detail } = list
  if (detail)
    return (
      <a class="btn btn-ghost" href={linkTo(detail.href, { record: record._id })}>
        {detail.label ?? 'Select'} <ChevronRight size={18} />
      </a>
    )
  const face = (label: string) => ({ look: 'ghost', bare, label: bare ? `${label} ${record.code}` : label }) as const
  return (
    <>
      <EditMaster of={of} record={record} {...face('Edit')} />
      <DeleteMaster of={of} record={record} {...face('Delete')} />
      {view && (
        <DialogButton icon={Eye} title={view.title} light {...face('Select')}>
          {() => (
            <>
              <h3 class="mb-3 font-semibold text-base">{record.code}</h3>
              {view.show(record)}
            </>
          )}
        </DialogButton>
      )}
    </>
  )
}
