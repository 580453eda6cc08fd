import { useSignal } from '@preact/signals'
import { ToggleLeft, ToggleRight } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Hit, IndexName, SearchProps } from '../../contract/search.ts'
import { perVisit } from '../core/navigation/perVisit.ts'
import { allowed } from '../core/person/session.ts'
import type { Asked } from '../core/service/answers.ts'
import { _ } from '../core/texts/index.ts'
import { useSearch } from '../core/work/search.ts'
import { FaceButton } from './ActionButton.tsx'
import { Cards } from './Cards.tsx'
import { SearchBox } from './SearchBox.tsx'
import { WayTo } from './states.tsx'

const inactive = perVisit(false)

/** Lets a `SearchList` show inactive records too. */
export const InactiveSwitch = () => (
  <FaceButton
    look="soft"
    icon={inactive.value ? ToggleRight : ToggleLeft}
    label={`${inactive.value ? _('clsList_4', 'Exclude') : _('clsList_2', 'Include')} ${_('clsList_3', 'Inactive')}`}
    onClick={() => (inactive.value = !inactive.value)}
  />
)

/** For a list that is still empty: the administrators are led to the page that fills it. */
export const FirstStep = ({ of, href }: { of: string; href: string }) => (
  <>
    {`The school has no active ${of} yet.`}
    {allowed(['admin']) && <WayTo href={href}>{`Add ${of}`}</WayTo>}
  </>
)

interface Props<I extends IndexName> extends Pick<SearchProps, 'typeOfClass'> {
  index: I
  placeholder: string
  letters?: number
  /** What brings the records, for an index that runs on the device. */
  asked?: Asked
  empty?: string
  /** What stands there while the school has no such record: how to come by the first. */
  first?: ComponentChildren
  children: (hit: Hit<I>) => ComponentChildren
}

/** A search box, and a card for each record that its index finds. */
export function SearchList<I extends IndexName>({
  index,
  typeOfClass,
  asked,
  empty,
  first,
  children,
  ...box
}: Props<I>) {
  const text = useSignal('')
  const found = useSearch(index, text.value, { status: inactive.value, typeOfClass })
  return (
    <>
      <SearchBox {...box} found={found} onSearch={next => (text.value = next)} />
      <Cards of={found} asked={asked ?? found} empty={(!text.value && first) || empty}>
        {children}
      </Cards>
    </>
  )
}
