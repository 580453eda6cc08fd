/*
 * Lets the office pick a student, add orders and move each order from one status to another. The
 * chosen student's _id keys the order list and feeds the same hook and add dialog that the
 * family's page uses, so both work on the same records. Each status button asks for a date first,
 * then writes status and dates in one update. The table shows the outcome from the cache.
 */
import { Shirt } from 'lucide-preact'
import { addDays, dateOf, formatDay, oddDay, today } from '../../../contract/days.ts'
import type { StudentUniformOrder } from '../../../contract/fees/uniform.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student } from '../../../contract/people/student.ts'
import { ldate } from '../../core/school/helpers.ts'
import { StudentExtra } from '../../core/service/caches.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing, ToChoose } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { chosenStudent, StudentChooser, StudentFacts } from '../Choosers.tsx'
import { AddOrder, Status, useOrders } from './Orders.tsx'

/** Where the office moves a student's uniform orders on. */
export default function UniformMgmt() {
  // The choice is kept by the chooser's module and not in this component. Keying Orders by the
  // student's _id mounts it anew for another student.
  const student = chosenStudent()
  return (
    <Page title="Uniform Order Management" icon={Shirt} wide>
      <Card>
        <StudentChooser />
      </Card>
      {student ? <Orders key={student._id} of={student} /> : <ToChoose>Choose a student to see the orders.</ToChoose>}
    </Page>
  )
}

/**
 * The add button here does not depend on whether the school takes orders at present, unlike on the
 * family's page, so the office can still enter one. With no rows the table gives way to Missing,
 * which gets the subscription and so can tell a list still loading from an empty one.
 */
function Orders({ of }: { of: Student }) {
  const { asked, orders } = useOrders(of._id)
  return (
    <>
      <Card title={studentCalled(of)}>
        <StudentFacts of={of} />
        <div class="mt-3">
          <AddOrder label="Add Order" studentKey={of._id} />
        </div>
      </Card>
      {orders.length ? (
        <Card>
          <Table
            rows={orders}
            keyOf={order => order._id}
            named={2}
            columns={[
              ['Student Id', order => order.studentKey],
              ['Dress Code', order => order.code],
              ['Description', order => order.desc],
              ['Size', order => order.sizes],
              ['Nos', order => order.nosReq],
              ['Entered date', order => ldate(order.entryDt)],
              ['Approx Delivery date', order => formatDay(order.delvDt)],
              ['Status', order => <Status of={order} />],
              ['Completed On', order => formatDay(order.compDt)],
              ['Action', order => <Actions of={order} />],
            ]}
          />
        </Card>
      ) : (
        <Missing of={asked}>Nothing has been ordered.</Missing>
      )}
    </>
  )
}

/**
 * Shared by the three steps that come before delivery; Delivered asks for the actual day instead.
 */
const approximate = 'Enter Approximate Delivery Date'

/** From any status to any other, each with the day that it suggests. */
const steps = [
  ['Delivered', 'Given', 'Update Uniform Delivered Status', 'Enter Delivered Date', 0],
  ['Ready', 'Ready to Deliver', 'Confirm this Uniform Order', approximate, 0],
  ['Confirm', 'Confirmed', 'Confirm this Uniform Order', approximate, 15],
  ['Problem', 'Alter', 'Confirm Alteration for this Uniform Order', approximate, 3],
] as const

/**
 * Draws one button per step, whatever the order's present status, so a wrong step can be put right
 * by pressing another. In a step the first text is the button's label and the second the status
 * that gets stored. The number is added to today for the suggested date: on 1 March, Confirm
 * offers 16 March, Problem 4 March, and Ready and Delivered the day itself. The user can change
 * the date but can't leave it out.
 */
const Actions = ({ of }: { of: StudentUniformOrder }) => (
  <div class="flex flex-wrap gap-1 [&>button]:px-2.5">
    {steps.map(([name, status, title, label, days]) => (
      <ActionButton
        key={name}
        label={name}
        look="soft"
        toast
        ask={asking.text(title, {
          type: 'date',
          oddIn: oddDay,
          label,
          value: addDays(today(), days),
          missing: 'Date has to be entered',
        })}
        run={day => {
          // The one date asked for fills delvDt in every step. Given also stores it as compDt, so
          // both dates agree at delivery. Any other status removes compDt, because an order taken
          // back from Given, say to Alter, would otherwise still show a completed date.
          const delvDt = dateOf(day)
          return StudentExtra.update(
            of._id,
            status === 'Given'
              ? { set: { status, delvDt, compDt: delvDt } }
              : { set: { status, delvDt }, unset: ['compDt'] },
            of,
          )
        }}
        done={['success', 'Updated']}
      />
    ))}
    <ActionButton
      label="Delete"
      look="ghost"
      class="text-error"
      toast
      ask={asking.toDelete(
        'Delete of order should be done only when order status is open or confirmed',
        'Yes, remove!',
      )}
      run={() => StudentExtra.remove(of._id)}
      done={['success', 'Deleted']}
    />
  </div>
)
