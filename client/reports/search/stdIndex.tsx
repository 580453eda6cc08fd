/*
 * Searches the student index and shows each match as a card, with the student's own lines first
 * and the parents or other contacts below. From the card, one button goes to the student's home
 * page as staff sees it, and the other opens the information in a side panel over the search.
 */
import { Info, Search, SquareArrowOutUpRight } from 'lucide-preact'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student } from '../../../contract/people/student.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { _ } from '../../core/texts/index.ts'
import { IconButton } from '../../kit/Button.tsx'
import { Texts } from '../../kit/Details.tsx'
import { Page } from '../../kit/Page.tsx'
import { SearchList } from '../../kit/SearchList.tsx'
import { PersonCard, studentLines } from '../../people/index.ts'
import { contactDetails, pursuits } from './lines.ts'

/** Finds students and their parents by what they can do, what they like and how they are reached. */
export default function StdIndex() {
  return (
    <Page title="Student Search" icon={Search} wide>
      <SearchList index="StudentIndex" placeholder="Search Student here" empty="No results found">
        {student => <Found of={student} />}
      </SearchList>
    </Page>
  )
}

/**
 * Unlike an employee, a student can have several contacts, so the details are repeated for each.
 */
function Found({ of }: { of: Student }) {
  // A student without a `contact` field gets an empty list, so the `map` below simply draws
  // nothing.
  const { contact = [] } = of
  // The panel gets the student's id alone.
  const showInfo = () => {
    slidePanel.showPanel('schlStudentInfo', { student: of._id })
  }
  // `gone` is `false` for a student with a status and "Inactive" otherwise. A contact without a
  // mobile number loses the whole contact line, even if a name or mail address is known, but keeps
  // the line about the parent.
  return (
    <PersonCard
      of={{ name: studentCalled(of), photo: of.picture, points: of.points, gone: !of.status && 'Inactive' }}
      lines={[...studentLines(of), ...pursuits(of.otherAchievements, of.extraActParticipate, of.extraTrain)]}
      actions={
        <>
          <IconButton
            icon={SquareArrowOutUpRight}
            label="Open"
            onClick={() => go(linkTo('/stdHome/:id', of._id, { as: 'staff' }))}
          />
          <IconButton icon={Info} label="Info" onClick={showInfo} />
        </>
      }
    >
      {contact.map((each, index) => (
        <Texts
          key={index}
          of={[...(each.mobileNo ? [contactDetails(each)] : []), [_('stdInfo_57', 'About Parent'), each.aboutParent]]}
        />
      ))}
    </PersonCard>
  )
}
