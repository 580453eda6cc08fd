/*
 * Holds the class side of taking attendance: how a roll call is loaded, removed and recorded, and
 * the controls to fill it in. The chosen lesson and the loaded roll call live in a ClassTaking
 * that the parts receive as `of`. LessonChoices changes the lesson, Roll changes the ticks, and
 * record sends both back to the service. Nothing is drawn for the roll until a roll call has been
 * loaded.
 */
import type { RollCall, RollCallLine } from '../../../contract/attendance/calls.ts'
import { marked } from '../../../contract/attendance/records.ts'
import type { Day } from '../../../contract/days.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { state } from '../../core/person/state.ts'
import { ClassOther } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { Choice } from '../../kit/Choice.tsx'
import { Table, TwoLines } from '../../kit/Table.tsx'
import { Tick } from '../../kit/Tick.tsx'
import { RollCallForm } from '../TakingParts.tsx'
import type { Taking } from '../taking.ts'

/** The roll call of a class, as its teacher and the office fill it in. */

export interface Lesson {
  date: Day
  classId?: string
  subject?: string
  classType?: string
}

export type ClassTaking = Taking<Lesson, RollCallLine>

/** How it comes from the service and goes there. "None" is what a record says where nothing was chosen. */
export const ofClass = {
  // The defaults match those in record, so a roll loaded without a subject is also written back
  // under 'None'. Change them in both places, or loading and recording would name different
  // lessons.
  load: ({ classId, date, subject = 'None', classType = 'None' }: Lesson) =>
    call('absCheck', state.school!, classId!, date, subject, classType),

  remove: (record: string) => ClassOther.remove(record),

  // The version goes back just as it came with the loaded roll call, beside the marks.
  record({ classId, date, subject = 'None', classType = 'None' }: Lesson, { aList, version }: RollCall) {
    // Only the id and the two ticks of a line are passed on; names, roll numbers and notes were
    // for display.
    const marks = aList.map(({ _id, checked, checkedN }) => marked(_id, checked, checkedN))
    return call('absRecord', state.school!, classId!, date, marks, subject, classType, version)
  },
}

const classTypes = ['Classroom', 'Online', { value: 'Mix', label: 'Classroom & Online' }]

/**
 * The three parts of the day have fixed English values and translated labels, so what is recorded
 * does not depend on the language. The subject goes through of.choose but the class type through
 * of.note.
 */
export const LessonChoices = ({ of, subjects }: { of: ClassTaking; subjects: string[] }) => (
  <>
    <Choice
      label={_('clsAbsence_10', 'Subject')}
      placeholder={_('clsAbsence_27', 'Select')}
      options={[
        { value: 'All Day', label: _('clsAbsence_28', 'All Day') },
        { value: 'First Half', label: _('clsAbsence_29', 'First Half') },
        { value: 'Second Half', label: _('clsAbsence_30', 'Second Half') },
        ...subjects,
      ]}
      value={of.chosen.subject}
      onValue={subject => of.choose({ subject })}
    />
    <Choice
      label="Class Type"
      placeholder={_('clsAbsence_27', 'Select')}
      options={classTypes}
      value={of.chosen.classType}
      onValue={classType => of.note({ classType })}
    />
  </>
)

/** `numbers` stands over the students' ids and roll numbers. */
export function Roll({ of, numbers }: { of: ClassTaking; numbers: string }) {
  const { rollCall, mark } = of
  if (!rollCall) return null
  const present = _('clsAbsence_38', 'Present')
  // Used twice: as the two lines of the heading, and joined with a space as the label of each box.
  const notified: [string, string] = [_('clsAbsence_39', 'Notified'), _('clsAbsence_40', 'Earlier')]
  // Makes the cell for one of the two tick columns. A line is marked by its place, not by its id:
  // ticking Present in the third row calls mark(2, { checked: true }). The rows must therefore
  // stay in the order of aList.
  const box = (field: 'checked' | 'checkedN', label: string) => (line: RollCallLine, index: number) => (
    <Tick
      look={field === 'checked' ? 'success' : 'primary'}
      label={`${label}: ${studentCalled(line)}`}
      checked={line[field]}
      onValue={ticked => mark(index, { [field]: ticked })}
    />
  )
  return (
    <RollCallForm of={of}>
      <Table
        rows={rollCall.aList}
        keyOf={line => line._id}
        empty={`Nobody is on the roll on this date. ${rollCall.empty ?? ''}`}
        columns={[
          [<TwoLines key="who" of={[numbers, _('clsAbsence_37', 'Name')]} />, line => <Student {...line} />],
          [present, box('checked', present)],
          [<TwoLines key="notified" of={notified} />, box('checkedN', notified.join(' '))],
        ]}
      />
    </RollCallForm>
  )
}

/**
 * The name cell of a row, not the Student cache used elsewhere. A missing id or roll number takes
 * its dash with it: S1 and 7 give "S1 - 7", S1 alone gives "S1".
 */
const Student = ({ studentID, rollNo, studentName, notes }: RollCallLine) => (
  <>
    <small class="text-base-content/70">{[studentID, rollNo].filter(Boolean).join(' - ')}</small>
    <br />
    {studentName}
    {notes?.map(note => (
      <small key={note} class="block">
        {note}
      </small>
    ))}
  </>
)
