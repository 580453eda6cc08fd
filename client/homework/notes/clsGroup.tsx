/*
 * Puts the two streams of notes into tabs of one page, each only if its feature is shown.
 */
import { BookOpen } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { shows } from '../../core/school/features.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { type Tab, Tabs } from '../../kit/Tabs.tsx'
import { NotesTab } from './Notes.tsx'

export default function ClsGroup() {
  // Built anew at each render, homework first; with both features off it stays empty and the page
  // has no tab.
  const tabs: Tab[] = []
  if (shows('homeworkNotes')) tabs.push([_('clsGroup_2', 'Homework'), () => <NotesTab of="HW" />])
  if (shows('todayInClass')) tabs.push([_('clsGroup_3', 'TodayInClass'), () => <NotesTab of="CW" />])
  return (
    <Page title={_('clsGroup_1', 'Homework, Today in Class')} icon={BookOpen} about={formatcls(state.class)}>
      <Tabs tabs={tabs} />
    </Page>
  )
}
