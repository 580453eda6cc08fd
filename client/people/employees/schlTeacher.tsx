/*
 * Offers a search over the school's employees, with a card for each one found and the holders of
 * the most recent stars above. SearchList hands each hit to EmployeeCard, which builds on the
 * shared card texts. From a card the way leads either to the employee's home or to a side panel
 * with the details.
 */
import { IdCard } from 'lucide-preact'
import { holds } from '../../../contract/access.ts'
import type { Teacher } from '../../../contract/people/employee.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { roles } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { _ } from '../../core/texts/index.ts'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'
import { FirstStep, InactiveSwitch, SearchList } from '../../kit/SearchList.tsx'
import { currentBadges } from '../Achievements.tsx'
import { PersonCard, SuperStars } from '../PersonCard.tsx'
import { employeeAsPerson, introduction } from './card.ts'

/** Finds any employee of the school. */
export default function SchlTeacher() {
  // The value can be missing until the answer is there, which is why it is mapped with ?. further
  // down. Each star becomes a triple of id, points and name, in that order.
  const stars = useAnswer('empBadge', state.school, null).value
  return (
    <Page title={_('schlTeacher_0', 'School Team')} icon={IdCard} actions={<InactiveSwitch />} wide>
      <SuperStars of={stars?.map(each => [each.teacherId, each.noOfPoints, each.staffName])} names="Name" />
      <SearchList index="EmpIndex" placeholder="Search Staff here" first={<FirstStep of="employees" href="/teacher" />}>
        {employee => <EmployeeCard of={employee} />}
      </SearchList>
    </Page>
  )
}

/**
 * Puts currentBadges in place of the full badge list that employeeAsPerson supplies; the override
 * must come after the spread to win. Designation and category fall back to 'NA' with ||, so an
 * empty text counts as missing too. The link to the staff home appears only for people who hold
 * schoolmgmt.
 */
function EmployeeCard({ of }: { of: Teacher }) {
  const showInfo = () => {
    // The id travels as a parameter of the panel and state.employee stays as it is, so looking at
    // a colleague does not change the employee in context.
    slidePanel.showPanel('schlTeacherInfo', { employee: of._id })
  }
  return (
    <PersonCard
      of={{ ...employeeAsPerson(of), badges: currentBadges(of.tbadge) }}
      lines={[
        [_('schlTeacherInfo_2', 'Designation'), of.designation || 'NA'],
        [_('schlTeacher_1', 'Employee Category'), of.otherRole || 'NA'],
        [_('schlTeacher_2', 'Employee Id'), of.empID],
        ...introduction(of),
      ]}
      actions={
        <>
          {holds(roles.value, ['schoolmgmt']) && (
            <a class="btn btn-ghost" href={linkTo('/staffhome', { employee: of._id })}>
              Goto
            </a>
          )}
          <Button look="ghost" onClick={showInfo}>
            Info
          </Button>
        </>
      }
    />
  )
}
