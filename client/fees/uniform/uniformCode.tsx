/*
 * Sets up the list of uniform pieces that the order form offers by code. The definition ties the
 * contract's schema to the dialog's title, placeholders and delete message, and the page hands it
 * to the shared master list, adding only how a card looks.
 */
import { Shirt } from 'lucide-preact'
import { UniformItems } from '../../../contract/fees/uniform.ts'
import { MasterList } from '../../kit/masters/MasterList.tsx'
import { master } from '../../kit/masters/master.ts'

/**
 * Built once at module level, so every render passes the same object to the list. The empty update
 * gives no overrides of its own.
 */
const items = master(UniformItems, {
  create: {
    title: 'Uniform Code Create',
    looks: { code: { placeholder: 'Enter code without space' }, desc: { placeholder: 'Describe dress' } },
  },
  update: {},
  deleted: 'Uniform code has been deleted.',
})

/** The pieces of uniform that families can order. */
export default function UniformCode() {
  return (
    <MasterList
      of={items}
      title="Uniform List"
      icon={Shirt}
      load="/inputdata/61"
      card={({ desc, sizes, applicableFor }) => (
        <>
          <p>{desc}</p>
          <p>Sizes: {sizes}</p>
          <p>Applicable for: {applicableFor}</p>
        </>
      )}
    />
  )
}
