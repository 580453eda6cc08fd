/*
 * Sets up the shared student form for the details a family keeps current, adding the picture field
 * for admins and going to `/stdInfo` afterwards.
 */
import { Pencil } from 'lucide-preact'
import { admin } from '../../../contract/access.ts'
import { go } from '../../core/navigation/router.ts'
import { allowed } from '../../core/person/session.ts'
import { aboutTheFamily, pursuitsAndHome, StudentFormPage } from './StudentForm.tsx'

/** What families keep up to date about a student. */
export default function Student2() {
  // `as const` keeps the literal type 'picture'; everyone else spreads an empty array, which adds
  // no field.
  const picture = allowed(admin) ? (['picture'] as const) : []
  return (
    <StudentFormPage
      title={name => `Update ${name} Details`}
      icon={Pencil}
      sections={{
        '': [...picture, 'admissionNo', 'otherID', 'aadharID', 'emisNo', 'gender', 'mailID', ...aboutTheFamily],
        ...pursuitsAndHome,
      }}
      after={() => go('/stdInfo')}
    />
  )
}
