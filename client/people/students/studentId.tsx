/*
 * Sets up the shared student form with the fields an identity card needs, contact person included.
 * Unlike a form for the student in context, it is told by its prop which student to open.
 */
import { IdCard } from 'lucide-preact'
import { studentCalled } from '../../../contract/people/names.ts'
import { Photo } from '../../kit/Photo.tsx'
import { StudentFormPage } from './StudentForm.tsx'

/** What stands on the identity card of a student. */
export default function StudentId({ student }: { student: string }) {
  // The inner `student` is the record the form hands to its child and hides the outer one, a
  // string. `looks` gives the address a plain text input.
  return (
    <StudentFormPage
      student={student}
      title={() => 'Student Details Update'}
      icon={IdCard}
      sections={{
        '': [
          'studentName',
          'admissionNo',
          'picture',
          'status',
          'gender',
          'dob',
          'bg',
          'studentMobileNo',
          'address',
          'contact.name',
          'contact.relation',
          'contact.mobileNo',
          'contact.phoneNo',
        ],
      }}
      looks={{ address: { input: 'text' } }}
    >
      {student => (
        <p class="flex items-center gap-3 font-semibold">
          <Photo of={student.picture} name={studentCalled(student)} class="size-20 rounded-box" />{' '}
          {studentCalled(student)}
        </p>
      )}
    </StudentFormPage>
  )
}
