import type { ComponentChildren } from 'preact'
import type { Doc } from '../../contract/collections.ts'
import type { Asked } from '../core/service/answers.ts'
import { RowScope } from '../core/work/entry.ts'
import type { Paged } from '../core/work/pager.ts'
import { Pager } from './Pager.tsx'
import { Missing } from './states.tsx'
import { Named } from './whose.tsx'

interface Props<T> {
  /** All of them, or a page from `useSearch`. */
  of: readonly T[] | Paged<T>
  /** What brings them: until that has answered, none doesn't mean that there are none. */
  asked: Asked | Asked[]
  /** Says what is missing. */
  empty?: ComponentChildren
  children: (record: T) => ComponentChildren
}

/** Records side by side, as many as there is room for: on their way, none, or a `RecordCard` for each. */
export function Cards<T extends Doc>({ of, asked, empty, children }: Props<T>) {
  const records = 'rows' in of ? of.rows : of
  if (!records.length) return <Missing of={asked}>{empty}</Missing>
  return (
    <>
      <div class="grid grid-cols-[repeat(auto-fill,minmax(min(19rem,100%),1fr))] gap-3">
        {records.map(record => (
          <RowScope key={record._id} of={[record._id]}>
            {children(record)}
          </RowScope>
        ))}
      </div>
      {'rows' in of && <Pager of={of} />}
    </>
  )
}

interface CardProps {
  title: string
  /** What its buttons and questions say of it, where others have the same title. */
  name?: string
  /** Stands beside the title: a `Badge`. */
  status?: ComponentChildren
  /** What can be done about it. */
  actions?: ComponentChildren
  children?: ComponentChildren
}

export const RecordCard = ({ title, name = title, status, actions, children }: CardProps) => (
  <Named name={name} class="card-box wrap-anywhere relative flex flex-col gap-1.5 text-sm">
    <header class="flex items-start justify-between gap-2">
      <h2 class="font-semibold text-base">{title}</h2>
      {status && <div class="shrink-0">{status}</div>}
    </header>
    {children}
    {actions && <footer class="-mx-2 mt-auto -mb-2 flex flex-wrap justify-end gap-1 pt-1.5">{actions}</footer>}
  </Named>
)
