/*
 * Takes the attendance of all employees for one day. `useStaffTaking` tells the shared `useTaking`
 * how to load, record and remove a staff roll call, and the `Taking` it returns is handed to
 * `StaffRollCall` by the page that holds it. Changes in the lines go back through `mark` by row
 * index, and `record` checks the outcome and sends it to the server.
 */
import type { RollCall } from '../../../contract/attendance/calls.ts'
import type { StaffLine } from '../../../contract/attendance/staff.ts'
import type { Day } from '../../../contract/days.ts'
import { ownEmployee } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { toast } from '../../core/work/notices.ts'
import { Table, TwoLines } from '../../kit/Table.tsx'
import { TextField } from '../../kit/TextField.tsx'
import { Tick } from '../../kit/Tick.tsx'
import { DateField, RollCallForm, TakingDialog } from '../TakingParts.tsx'
import { type Taking, useTaking } from '../taking.ts'
import { typeChoices, typeOf } from './types.ts'

interface Chosen {
  date: Day
}

/**
 * The page calls this hook and not the dialog, so that the calendar and the roll call work on the
 * same state.
 */
export const useStaffTaking = (date: Day) =>
  useTaking<Chosen, StaffLine>({
    about: ['staff attendance'],
    start: { date },
    // The day comes from `chosen`; the `date` argument only gives the starting value.
    load: chosen => call('absCheckE', state.school!, chosen.date),
    record,
    remove: id => SchoolOther.remove(id),
  })

/**
 * Answers false after an error message when something is missing, without calling the server. A
 * roll call with `pCheck` set needs a reason, and the user has to be an employee, whose ID is sent
 * as the recorder.
 */
async function record({ date }: Chosen, { pCheck, aList, version }: RollCall<StaffLine>, reason: string) {
  const recorder = ownEmployee()
  // The reason is tested first, so if both are missing only its message appears. With `pCheck`
  // set, a reason of two spaces is trimmed to nothing and refused. Without `pCheck` and with a
  // recorder the expression ends as false, and the recording goes on.
  const problem = pCheck && !reason.trim() ? 'Need to Enter the reason' : !recorder && 'Not an employee'
  if (problem) {
    toast.error(problem, 'Error!')
    return false
  }
  // Only the ID, the tick and the type of each line are sent; names and other shown fields stay
  // behind. A line that came without a type is shown as `OnSite` by `typeOf`, but its `attendType`
  // goes out unset unless the user picks one. The `version` is sent back just as it came with the
  // roll call.
  const marks = aList.map(({ _id, checked, attendType }) => ({ _id, checked, attendType }))
  return call('absRecordE', state.school!, date, marks, reason, recorder, version)
}

/** The day of all employees on one roll call. */
export function StaffRollCall({ of }: { of: Taking<Chosen, StaffLine> }) {
  // The roll call can be undefined, so the reason and the lines are each guarded. The field for
  // the reason depends on the same `pCheck` that makes `record` demand one.
  const { rollCall } = of
  return (
    <TakingDialog of={of} label={`Click to take ${_('emplAttendance_2', 'Attendance')}`}>
      <DateField of={of} />
      <RollCallForm of={of}>
        {rollCall?.pCheck && <TextField label="Reason for modification" value={of.reason} onValue={of.explain} />}
        {rollCall && <Lines of={rollCall.aList} mark={of.mark} />}
      </RollCallForm>
    </TakingDialog>
  )
}

/** As narrow as the roll of a class, so that a phone shows a line for each employee. */
const Lines = ({ of, mark }: { of: StaffLine[]; mark: (index: number, change: Partial<StaffLine>) => void }) => (
  <Table
    rows={of}
    keyOf={line => line._id}
    columns={[
      [
        <TwoLines key="who" of={['Teacher ID - empID', 'Name']} />,
        line => (
          <>
            <small class="text-base-content/70">
              {line.teacherID} - {line.empID}
            </small>
            <br />
            {line.teacherName}
            {line.registered === false && <small class="block text-base-content/70">Has not registered</small>}
          </>
        ),
      ],
      [
        'Type',
        (line, index) => (
          <select
            class="select w-32 sm:w-44"
            aria-label={`Type: ${line.teacherName}`}
            value={typeOf(line.attendType)}
            onChange={event => mark(index, { attendType: typeOf(event.currentTarget.value) })}
          >
            {typeChoices.map(({ value, label }) => (
              <option key={value} value={value}>
                {value === 'OnSite' ? 'On site' : label}
              </option>
            ))}
          </select>
        ),
      ],
      [
        'Present',
        (line, index) => (
          <Tick
            look="success"
            label={`Present: ${line.teacherName}`}
            checked={line.checked}
            onValue={checked => mark(index, { checked })}
          />
        ),
      ],
    ]}
  />
)
