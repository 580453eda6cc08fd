/*
 * Lets an office choose the student it works on, shows that student's facts and offers the years
 * to work in. The choice is not kept here: the chooser hands the id to the router, and both it and
 * `chosenStudent` read it back from `state.student`.
 */
import { useComputed } from '@preact/signals'
import { datedNames, namesOf } from '../../contract/classes/years.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student as StudentRecord } from '../../contract/people/student.ts'
import { choose } from '../core/navigation/router.ts'
import { state } from '../core/person/state.ts'
import { Student } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { Details } from '../kit/Details.tsx'
import { Chooser } from '../kit/form/Chooser.tsx'

/**
 * Admission number "12", id "S1" and class "5A" give "12", the name, then "(Id:S1 Class:5A)".
 * Without an admission number the text would begin with a space, which the trim takes away.
 */
function studentLabel({ admissionNo = '', studentName, studentID, currClasses = [] }: StudentRecord) {
  const classes = currClasses.length ? ` Class:${namesOf(currClasses).join()}` : ''
  return `${admissionNo} ${studentCalled({ studentName, studentID })}(Id:${studentID}${classes})`.trim()
}

/** The student whom an office works on: `chosenStudent` tells who it is. */
export function StudentChooser() {
  // While the list is on its way only the placeholder changes; the chooser can already be used.
  const students = useSubscription('studentshortlist')
  const options = useComputed(() =>
    Student.find({ schoolID: state.school }).map(student => ({ value: student._id, label: studentLabel(student) })),
  )
  return (
    <Chooser
      label="Select Student"
      placeholder={students.busy ? '..Loading..' : 'Select....'}
      options={options.value}
      value={state.student}
      onValue={student => choose({ student })}
    />
  )
}

/**
 * Reads the cache and asks the service for nothing, so the student must have been loaded, as by
 * the chooser's subscription.
 */
export const chosenStudent = () => Student.findOne(state.student)

export const StudentFacts = ({ of }: { of: StudentRecord }) => (
  <Details
    of={[
      ['Admission no', of.admissionNo],
      ['Id', of.studentID],
      ['Other Id', of.otherID],
      ['Current Classes', datedNames(of.currClasses)],
    ]}
  />
)

/** From that year to the next one, rising. */
export function yearsFrom(first: number) {
  // The last year is next year, but never before 2026. In 2025 a start of 2023 gives 2023 to 2026,
  // in 2027 it gives 2023 to 2028.
  const last = Math.max(2026, new Date().getFullYear() + 1)
  // Both ends count, hence the added 1. A start after the last year gives an empty list.
  return Array.from({ length: last - first + 1 }, (_, count) => String(first + count))
}

/** The years that an office works on, the likely ones first. */
export const workingYears = () => [...yearsFrom(2023), '2022', '2021', '2020', '2019']
