/*
 * Lists the inventory codes with a card for each that shows its description and leads to the
 * detail page.
 */
import { Boxes } from 'lucide-preact'
import { MasterList } from '../../kit/masters/MasterList.tsx'
import { codes } from './codes.ts'

/** The items that the school's store tracks. */
export default function InvCode() {
  return (
    <MasterList
      of={codes}
      title="Inventory Code List"
      icon={Boxes}
      load="/inputdata/51"
      card={({ desc }) => desc}
      detail={{ href: '/invcodeone' }}
    />
  )
}
