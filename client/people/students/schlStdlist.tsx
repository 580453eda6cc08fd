/*
 * Turns a student search into cards that lead on to each student. SearchList hands a found record
 * to StudentCard, which reshapes it into the person and lines that PersonCard draws. From there
 * Info opens the side panel, and holders of admin access also get a link to the student's home.
 */
import { GraduationCap } from 'lucide-preact'
import { admin } from '../../../contract/access.ts'
import type { Student } from '../../../contract/people/student.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { allowed } from '../../core/person/session.ts'
import { _ } from '../../core/texts/index.ts'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'
import { FirstStep, InactiveSwitch, SearchList } from '../../kit/SearchList.tsx'
import { PersonCard, studentAsPerson, studentLines } from '../PersonCard.tsx'

/** Finds any student of the school. */
export default function SchlStdlist() {
  return (
    <Page title={_('schlStdlist_1', 'Student List')} icon={GraduationCap} actions={<InactiveSwitch />} wide>
      <SearchList
        index="StudentIndex"
        placeholder="Search Student here"
        first={<FirstStep of="students" href="/studentupdate" />}
      >
        {student => <StudentCard of={student} />}
      </SearchList>
    </Page>
  )
}

function StudentCard({ of }: { of: Student }) {
  // The panel gets the id alone and looks the record up under its own subscription, so it doesn't
  // depend on how much of the record the search brought.
  const showInfo = () => {
    slidePanel.showPanel('schlStudentInfo', { student: of._id })
  }
  // The spread has to come first, so that gone follows status whatever studentAsPerson returned. A
  // false or absent status gives 'Inactive', a true one gives false.
  return (
    <PersonCard
      of={{ ...studentAsPerson(of), gone: !of.status && 'Inactive' }}
      lines={studentLines(of)}
      actions={
        <>
          {allowed(admin) && (
            <a class="btn btn-ghost" href={linkTo('/stdHome/:id', of._id, { as: 'staff' })}>
              Goto
            </a>
          )}
          <Button look="ghost" onClick={showInfo}>
            {_('schlStdlist_8', 'Info')}
          </Button>
        </>
      }
    />
  )
}
