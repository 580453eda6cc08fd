/*
 * Wraps ClassStaff in a page with the class menu, and takes the subtitle from the class held in
 * the shared state.
 */
import { IdCard } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { ClassStaff } from './ClassStaff.tsx'

export default function ClsTeacherlist() {
  return (
    <Page title={_('clsTeacherlist_1', 'Teacher List')} icon={IdCard} about={formatcls(state.class)} classMenu>
      <ClassStaff />
    </Page>
  )
}
