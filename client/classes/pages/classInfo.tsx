import { _ } from '../../core/texts/index.ts'
import { ClassForm, ClassPage } from './ClassPage.tsx'
import { studentFields } from './lists.ts'

/** The class's students as a form. */
export default function ClassInfo() {
  return (
    <ClassPage title={_('classInfoMain_1', "Student's Record Update")} named back="/class1main">
      {of => <ClassForm of={of} fields={['classDescription', ...studentFields(of)]} />}
    </ClassPage>
  )
}
