import { useSignal } from '@preact/signals'
import { ToggleLeft, ToggleRight } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Hit, IndexName, SearchProps } from '../../contract/search.ts'
import type { Asked } from '../core/answers.ts'
import { useSearch } from '../core/search.ts'
import { state } from '../core/state.ts'
import { _ } from '../core/texts/index.ts'
import { FaceButton } from './ActionButton.tsx'
import { Cards } from './Cards.tsx'
import { SearchBox } from './SearchBox.tsx'

/** Lets a `SearchList` show inactive records too. Its route sets `toggleStatus` back. */
export const InactiveSwitch = () => (
  <FaceButton
    look="soft"
    icon={state.toggleStatus ? ToggleRight : ToggleLeft}
    label={`${state.toggleStatus ? _('clsList_4', 'Exclude') : _('clsList_2', 'Include')} ${_('clsList_3', 'Inactive')}`}
    onClick={() => {
      state.toggleStatus = !state.toggleStatus
    }}
  />
)

interface Props<I extends IndexName> extends Pick<SearchProps, 'typeOfClass'> {
  index: I
  placeholder: string
  letters?: number
  /** What brings the records, for an index that runs on the device. */
  asked?: Asked
  empty?: string
  children: (hit: Hit<I>) => ComponentChildren
}

/** A search box, and a card for each record that its index finds. */
export function SearchList<I extends IndexName>({ index, typeOfClass, asked, empty, children, ...box }: Props<I>) {
  const text = useSignal('')
  const found = useSearch(index, text.value, { status: !!state.toggleStatus, typeOfClass })
  return (
    <>
      <SearchBox {...box} onSearch={next => (text.value = next)} />
      {found.busy && <p class="text-base-content/70 text-sm">Searching...</p>}
      <Cards of={found} asked={asked ?? found} empty={empty}>
        {children}
      </Cards>
    </>
  )
}
