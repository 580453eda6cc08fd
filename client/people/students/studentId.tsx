import { IdCard } from 'lucide-preact'
import { Photo } from '../../kit/Photo.tsx'
import { StudentFormPage } from './StudentForm.tsx'

/** What stands on the identity card of a student. */
export default function StudentId({ student }: { student: string }) {
  return (
    <StudentFormPage
      student={student}
      title={() => 'Student Details Update'}
      icon={IdCard}
      sections={{
        '': [
          ...(['studentName', 'admissionNo', 'picture', 'status', 'gender', 'dob', 'bg', 'studentMobileNo'] as const),
          ...(['address', 'contact.name', 'contact.relation', 'contact.mobileNo', 'contact.phoneNo'] as const),
        ],
      }}
      looks={{ address: { input: 'text' } }}
    >
      {({ picture, studentName = '' }) => (
        <p class="flex items-center gap-3 font-semibold">
          <Photo of={picture} name={studentName} class="size-20 rounded-box" /> {studentName}
        </p>
      )}
    </StudentFormPage>
  )
}
