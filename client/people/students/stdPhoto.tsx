/*
 * Lets the photo of the student in context be replaced: PhotoPanel shows the present picture, and
 * the src it passes to keep is stored in the student's record.
 */
import { studentCalled } from '../../../contract/people/names.ts'
import { state } from '../../core/person/state.ts'
import { Student } from '../../core/service/caches.ts'
import { PhotoPanel } from '../../kit/files/PhotoPanel.tsx'

/** The photo of the student in context. */
export default function StdPhoto() {
  // The panel needs a student in context. Taking the id once makes keep write to the same student
  // whose picture was shown.
  const id = state.student!
  const student = Student.findOne(id)
  return (
    <PhotoPanel
      about={student && studentCalled(student)}
      directive="avatarLoad"
      now={student?.picture}
      keep={({ src }) => Student.update(id, { set: { picture: src } })}
    />
  )
}
