/*
 * Reads one student's uniform orders, shows an order's status as a toned badge, and takes new
 * orders through a form dialog. The hook opens the subscription and reads the cache, so a screen
 * gets the loading state and the rows from one call. A new order is inserted with the same type
 * that the hook searches for, which is how it turns up in the list.
 */
import { Plus } from 'lucide-preact'
import { StudentUniformOrder, sizesOf } from '../../../contract/fees/uniform.ts'
import { state } from '../../core/person/state.ts'
import { SchoolOther, StudentExtra } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Badge, type Tone } from '../../kit/Badge.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'

/** What the family's tab and the office's screen share. */

export function useOrders(studentKey: string) {
  const asked = useSubscription('studentextra', state.school, studentKey)
  return { asked, orders: StudentExtra.find({ type: 'orderUniform', studentKey }, { sort: { entryDt: 1 } }) }
}

/**
 * The keys are the stored status values themselves. With satisfies they stay literal, so the
 * lookup by status is checked by the compiler.
 */
const tones = {
  Open: 'waiting',
  Confirmed: 'info',
  'Ready to Deliver': 'info',
  Alter: 'bad',
  Given: 'good',
} satisfies Record<string, Tone>

/**
 * An order stored without a status reads as Open and gets the waiting tone.
 */
export const Status = ({ of: { status = 'Open' } }: { of: StudentUniformOrder }) => (
  <Badge tone={tones[status]}>{status}</Badge>
)

export function AddOrder({ label, studentKey }: { label: string; studentKey: string }) {
  const schoolID = state.school
  useSubscription('schoolsother', schoolID, 'uniformId')
  const items = SchoolOther.find({ type: 'uniformId', schoolID })
  // Serves both the size choices, which stay empty until a code is picked, and the stamp, which
  // copies the piece's desc into the order so that lists can show it without another lookup. A
  // code that matches no item gives an undefined desc.
  const itemOf = (code: unknown) => items.find(item => item.code === code)
  return (
    <FormButton
      label={label}
      icon={Plus}
      title={_('uniformEntry_9', 'Update')}
      schema={StudentUniformOrder}
      stays
      looks={{
        code: { choices: items.map(({ code, desc = '' }) => ({ value: code, label: `${code}: ${desc}` })) },
        sizes: { choices: ({ code }) => (code ? sizesOf(itemOf(code)) : []) },
      }}
      stamp={({ code }) => ({ schoolID, studentKey, desc: itemOf(code)?.desc, entryDt: new Date(), status: 'Open' })}
      save={order => StudentExtra.insert({ ...order, type: 'orderUniform' })}
      submit={_('uniformEntry_10', 'Add Entry')}
      reset={_('uniformEntry_11', 'Reset')}
      close={_('uniformEntry_12', 'Close')}
    />
  )
}
