/*
 * Issues stock to a student: the user picks the student and a day, gathers lines from packs or
 * single entries, and completes the transaction. The lines live in the device store under the
 * signed-in account, so adding, removing and clearing all act on the store, and the table is read
 * from it. Values are worked out from the stock records at each drawing and are not kept with the
 * lines. Completing sends the lines to the service and then takes them off the device.
 */
import { useSignal } from '@preact/signals'
import { PackageOpen, Plus, X } from 'lucide-preact'
import { dateOf, oddDay } from '../../../contract/days.ts'
import { type SchlPack, worth } from '../../../contract/fees/inventory.ts'
import { number, record, required, text } from '../../../contract/fields.ts'
import { formatAmount, total } from '../../../contract/money.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { useDay } from '../../core/device/clock.ts'
import { state } from '../../core/person/state.ts'
import { Inventory, SchoolOther } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { groundLData } from '../../core/service/deviceStore.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { toast } from '../../core/work/notices.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Button, IconButton } from '../../kit/Button.tsx'
import { Chooser } from '../../kit/form/Chooser.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { OddHint } from '../../kit/OddHint.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { TextField } from '../../kit/TextField.tsx'
import { chosenStudent, StudentChooser } from '../Choosers.tsx'
import { Amount, Right, Small } from '../FeeParts.tsx'

/**
 * A line has the shape of a pack's content, so a pack can be added as it stands and a single entry
 * is a list of one.
 */
type Line = SchlPack['packContent'][number]

// The list that is being put together stays on the device until it is issued.
const own = () => ({ type: 'invtran', userId: account.value })
/**
 * The order by place matters beyond display: addLines takes the last line as the one with the
 * highest place.
 */
const issueLines = () => groundLData.find(own(), { sort: { place: 1 } })

function addLines(lines: readonly Line[]) {
  // New lines go behind the last one. With places 1, 2 and 5 the next is 6, and a pack of three
  // gets 6, 7 and 8; gaps left by removed lines aren't filled. An empty list starts at 1.
  const next = (issueLines().at(-1)?.place ?? 0) + 1
  // The owner and the place are added to each line, and the promise resolves when all inserts are
  // done. Nothing here merges lines of the same code.
  return Promise.all(lines.map((line, count) => groundLData.insert({ ...own(), ...line, place: next + count })))
}

/**
 * The same records give the choices of Add Entry and the values in the table.
 */
const stocks = () => Inventory.find({ type: 'master', schoolID: state.school }, { sort: { code: 1 } })

/** Hands single items and packs out to a student. */
export default function InvOut() {
  const day = useDay()
  const packCode = useSignal<string | undefined>(undefined)
  useSubscription('invMaster', state.school)
  useSubscription('schoolsother', state.school, 'packId')
  const packs = SchoolOther.find({ type: 'packId', schoolID: state.school })
  // Only the code is kept, and the pack is looked up at each drawing, so what gets added is the
  // pack as the cache has it now. No match leaves it undefined, and the button then asks for a
  // pack.
  const pack = packs.find(each => each.packCode === packCode.value)
  return (
    <Page title="Inventory Outgoing Entry" icon={PackageOpen}>
      <div class="card-box flex flex-wrap gap-3">
        <StudentChooser />
        <TextField
          class="max-sm:grow"
          type="date"
          label="Select Date"
          value={day.value}
          onValue={chosen => (day.value = chosen)}
        />
        <OddHint says={oddDay(day.value)} />
      </div>
      <div class="card-box flex flex-wrap items-end gap-3">
        <Chooser
          label="Select Pack"
          options={packs.map(({ packCode, packDesc = '' }) => ({ value: packCode, label: `${packCode} ${packDesc}` }))}
          value={packCode.value}
          onValue={code => (packCode.value = code)}
        />
        <Button
          look="soft"
          onClick={() => (pack ? addLines(pack.packContent) : toast.info('Select a pack first', 'info'))}
        >
          Add Selected Pack
        </Button>
        <AddEntry />
      </div>
      <Selected day={day.value} />
    </Page>
  )
}

/**
 * Quantities needn't be whole: the least is 0.01, so zero and negative numbers are refused.
 */
const Entry = record({
  filterCode: required(text('Select Item', { input: 'search' })),
  filterQty: required(number('Select Quantity', { min: 0.01 })),
})

/**
 * The form gives only a code and a quantity. The description is copied from the stock record onto
 * the line, because the table and the call to the service take it from there.
 */
const AddEntry = () => (
  <FormButton
    label="Add Entry"
    icon={Plus}
    look="soft"
    title="Add Entry"
    schema={Entry}
    stays
    looks={{
      filterCode: { choices: stocks().map(({ code, desc = '' }) => ({ value: code, label: `${code} ${desc}` })) },
    }}
    save={({ filterCode: code, filterQty: qty }) =>
      addLines([{ code, qty, desc: stocks().find(each => each.code === code)?.desc }])
    }
    submit="Add"
    reset={undefined}
    done="Added to the list"
  />
)

function Selected({ day }: { day: string }) {
  const student = chosenStudent()
  // Built once for each drawing, so that valuing a line is one lookup instead of a search through
  // the stock.
  const byCode = new Map(stocks().map(stock => [stock.code, stock]))
  // The value is for display only, and issue leaves it out of what it sends. A code without a
  // stock record passes undefined to worth.
  const lines = issueLines().map(({ _id, code, desc, qty }) => {
    return { _id, code, desc, qty, value: worth(qty, byCode.get(code)) }
  })

  // Relies on the button's refused check, which asks for a student, a day and at least one line;
  // that is why the student is asserted here.
  async function issue() {
    const { schoolID, studentID: studentId, studentName } = student!
    const whose = { schoolID, type: 'outgoing', dt: dateOf(day), studentId, studentName, comment: ' ' } as const
    // All lines go in a single call, each as a record of its own that repeats the student and the
    // day. The lineId is the line's _id on the device.
    await call(
      'invOutEntry',
      lines.map(({ _id: lineId, code, desc, qty }) => ({ ...whose, code, desc, qty, lineId })),
    )
    // Runs only after the call has succeeded, so a failed issue keeps the list for another try.
    // Removing by _id spares a line that was added while the call was under way.
    await groundLData.remove({ _id: { $in: lines.map(line => line._id) } })
  }

  // The missing student or day is reported before the empty list. Clear drops this account's whole
  // list from the device without a call to the service.
  return (
    <Card title="Items Selected">
      <Table
        rows={lines}
        keyOf={line => line._id}
        empty="Add an entry or a pack."
        columns={[
          [
            'Code',
            line => (
              <>
                {line.code}
                <Small>{line.desc}</Small>
              </>
            ),
          ],
          ['Quantity', line => line.qty],
          [<Right key="value">Value</Right>, line => <Amount of={line.value} />],
          [
            'Action',
            line => <IconButton icon={X} label={`Remove ${line.code}`} onClick={() => groundLData.remove(line._id)} />,
          ],
        ]}
      />
      <p class="my-3 text-right font-semibold">Total Value: {formatAmount(total(lines, line => line.value))}</p>
      <div class="flex flex-wrap gap-2">
        <ActionButton
          label="Complete Transaction"
          toast
          refused={
            !student || !day
              ? ['error', 'student or date not selected']
              : !lines.length && ['error', 'No items are selected.']
          }
          run={issue}
          done={['Success', `Issued to ${studentCalled(student ?? {})}`]}
          failed={['error', 'Ooops! ..met with an error ']}
        />
        <Button look="ghost" onClick={() => groundLData.remove(own())}>
          Clear
        </Button>
      </div>
    </Card>
  )
}
