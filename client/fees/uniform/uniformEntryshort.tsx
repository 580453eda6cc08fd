/*
 * Gives a family one page with two tabs, one for the child's measurements and one for uniform
 * orders. The page component supplies the student, whose _id serves as the studentKey for both
 * tabs. Whether the school takes orders decides if the add button or a note appears, while
 * existing orders stay listed either way. An order can be cancelled from its card as long as it is
 * still Open.
 */
import { Shirt } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
import { tailors } from '../../../contract/fees/roles.ts'
import { type StudentUniformOrder, takesOrders } from '../../../contract/fees/uniform.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { StudentExtra } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card } from '../../kit/Page.tsx'
import { ScrollBox } from '../../kit/ScrollBox.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Shown } from '../../kit/states.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { Measures } from './Measures.tsx'
import { AddOrder, Status, useOrders } from './Orders.tsx'

/** Where a family gives its child's measurements and orders the uniform. */
export default function UniformEntryshort() {
  // A record in the shared state, as set when a piece of news is followed, makes the Order tab
  // come first. The tab is picked by its translated label, so the text key and fallback given to
  // first must stay the same as those in the tabs list.
  return (
    <StudentPage
      title={_('uniformEntryshort_0', 'Measure & Uniform Request')}
      icon={Shirt}
      keptFor={[tailors, 'Measurements and orders are between the family and the uniform office.']}
    >
      {student => (
        <Tabs
          // News of an order name it.
          first={state.record && _('uniformEntryshort_2', 'Order')}
          tabs={[
            [
              _('uniformEntryshort_1', 'Measure'),
              () => (
                <Card title={_('measure_0', 'Measurement Details')}>
                  <Measures studentKey={student._id} studentName={studentCalled(student)} />
                </Card>
              ),
            ],
            [_('uniformEntryshort_2', 'Order'), () => <UniformEntry studentKey={student._id} />],
          ]}
        />
      )}
    </StudentPage>
  )
}

/**
 * Shows the school's dress information, the buttons and the orders, in that order. The add button
 * and the note that no orders are taken hang on the same test with opposite signs, so exactly one
 * of them is shown.
 */
function UniformEntry({ studentKey }: { studentKey: string }) {
  const { asked, orders } = useOrders(studentKey)
  // Optional: with no session school or no dress text, the card is left out altogether and no
  // empty box remains.
  const dress = school()?.schooldress
  return (
    <>
      {dress && (
        <Card>
          <ScrollBox label="Uniform Information" class="max-h-100">
            <Html of={dress} />
          </ScrollBox>
        </Card>
      )}
      <div class="flex flex-wrap items-center gap-2">
        {takesOrders(school()) && <AddOrder label={_('uniformEntry_0', 'Add Entry')} studentKey={studentKey} />}
        <DialogButton label="Uniform Details" look="soft" title="Uniform details" light wide>
          {() => <UniformDetails />}
        </DialogButton>
        {!takesOrders(school()) && <p class="text-base-content/70 text-sm">The school takes no orders at present.</p>}
      </div>
      <h2 class="font-semibold">{_('uniformEntry_1', 'Uniform Requested')}</h2>
      <Cards of={orders} asked={asked} empty="Nothing has been ordered.">
        {order => <Order of={order} />}
      </Cards>
    </>
  )
}

/**
 * A component of its own, so that the request belongs to the dialog's content and not to the order
 * tab. The dialog receives it through a function and decides when to render it.
 */
const UniformDetails = () => (
  <Shown of={useAnswer('getUniformDet')}>{markup => <Html of={markup} class="text-sm" />}</Shown>
)

/**
 * The title falls back to the code for an order stored without a desc. Cancelling removes the
 * record itself and sets no status, so nothing of the order stays in the list. The button needs a
 * stored status of exactly Open; once the office has moved the order to Confirmed, for example, it
 * disappears. While the school takes no orders, the question warns that the order can't be placed
 * again, since the add button is hidden then too.
 */
const Order = ({ of }: { of: StudentUniformOrder }) => (
  <RecordCard
    title={of.desc ?? of.code}
    status={<Status of={of} />}
    actions={
      of.status === 'Open' && (
        <ActionButton
          label={_('uniformEntry_8', 'Cancel')}
          look="ghost"
          class="text-error"
          toast
          ask={asking.toDelete(
            takesOrders(school())
              ? 'You will not be able to recover - this will be deleted!'
              : 'The school takes no orders at present, so this can’t be ordered again!',
          )}
          run={() => StudentExtra.remove(of._id)}
          done={['success', 'Deleted']}
        />
      )
    }
  >
    <Details
      sparse
      of={[
        [_('uniformEntry_2', 'Dress Code'), of.code],
        [_('uniformEntry_4', 'Size'), of.sizes],
        [_('uniformEntry_5', 'Nos'), of.nosReq],
        [_('uniformEntry_6', 'Date'), ldate(of.entryDt)],
        ['Approx Delivery Date', formatDay(of.delvDt)],
        ['Completed Date', formatDay(of.compDt)],
      ]}
    />
  </RecordCard>
)
