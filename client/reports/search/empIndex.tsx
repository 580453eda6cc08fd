/*
 * Searches the employee index and shows each match as a card. `SearchList` hands every employee it
 * found to `Found`, which gathers the lines, the contact details and a button that opens the full
 * information in a side panel.
 */
import { Info, Search } from 'lucide-preact'
import type { Teacher } from '../../../contract/people/employee.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { _ } from '../../core/texts/index.ts'
import { IconButton } from '../../kit/Button.tsx'
import { Texts } from '../../kit/Details.tsx'
import { Page } from '../../kit/Page.tsx'
import { SearchList } from '../../kit/SearchList.tsx'
import { employeeAsPerson, introduction, PersonCard } from '../../people/index.ts'
import { contactDetails, pursuits } from './lines.ts'

/** Finds employees by their skills, interests and qualification. */
export default function EmpIndex() {
  return (
    <Page title="Employee Search" icon={Search} wide>
      <SearchList index="EmpIndex" placeholder="Search Staff here" empty="No results found">
        {employee => <Found of={employee} />}
      </SearchList>
    </Page>
  )
}

/**
 * The category, the id and the introduction come before the pursuits, which share their wording
 * with the student cards.
 */
function Found({ of }: { of: Teacher }) {
  // Only the id is passed, not the record that was found.
  const showInfo = () => {
    slidePanel.showPanel('schlTeacherInfo', { employee: of._id })
  }
  // `does` and `badges` stand after the spread, so they replace whatever `employeeAsPerson` gives
  // for them: the card shows the designation and no badges.
  return (
    <PersonCard
      of={{ ...employeeAsPerson(of), does: of.designation, badges: [] }}
      lines={[
        [_('schlTeacher_1', 'Employee Category'), of.otherRole],
        [_('schlTeacher_2', 'Employee Id'), of.empID],
        ...introduction(of),
        ...pursuits(of.totherAchievements, of.textraActParticipate, of.textraTrain),
      ]}
      actions={<IconButton icon={Info} label="Info" onClick={showInfo} />}
    >
      <Texts of={[contactDetails(of)]} />
    </PersonCard>
  )
}
