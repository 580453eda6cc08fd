import { ClassForm, ClassPage, mayStaff } from './ClassPage.tsx'

/** The class's staff as a form. */
export default function ClassTeacherInfoFormToUpdate() {
  return (
    <ClassPage title="Teacher's Record Update" back="/class2">
      {of => <ClassForm of={of} may={mayStaff(of)} fields={['classTeacher']} />}
    </ClassPage>
  )
}
