/*
 * Wraps ClassStudents in a page whose subtitle names the class in state.class, so the chosen class
 * must be in the shared state beforehand.
 */
import { GraduationCap } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { ClassStudents } from './ClassStudents.tsx'

export default function ClsStudentlist() {
  return (
    <Page title={_('clsStudentlist_1', 'Student List')} icon={GraduationCap} about={formatcls(state.class)} classMenu>
      <ClassStudents />
    </Page>
  )
}
