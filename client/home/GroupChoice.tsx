/*
 * Lets a person pick a class or group to act in, as tiles. The person's own classes come first,
 * then a section for each student with classes to offer. A press closes the side panel and goes to
 * the address that the caller's next makes from the chosen class.
 */
import type { RoleClass } from '../../contract/accounts/user.ts'
import { withYear } from '../../contract/classes/years.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { go } from '../core/navigation/router.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { ownLists } from '../core/person/own.ts'
import { _ } from '../core/texts/index.ts'
import { NoData } from '../kit/states.tsx'
import { Tiles } from '../kit/Tiles.tsx'
import { useClassPictures } from './classPictures.ts'
import { type OwnClass, studentsOf, withoutBuses } from './people.ts'

interface Props {
  /** Bus routes too. */
  buses?: boolean
  /** The page that the choice leads to. */
  next: (of: OwnClass) => string
}

/** The classes and groups in which a person can act. The pressed one is what the next page is about. */
export function GroupChoice({ buses, next }: Props) {
  const lists = ownLists()
  // Every list passes through here, so bus routes are left out in the same way for the person and
  // for the students. A missing list counts as empty.
  const offered = <T extends RoleClass>(classes: T[] = []) => (buses ? classes : withoutBuses(classes))
  const own = offered(lists?.classtlist)
  // Students are dropped after their classes are filtered, not before: one whose only entry is a
  // bus route vanishes when buses isn't set, and leaves no heading without tiles.
  const students = studentsOf(lists)
    .map(({ studentName, classes }) => ({ studentName, classes: offered(classes) }))
    .filter(each => each.classes.length)
  // One call covers the classes of all sections. It must stay above the early return below, since
  // a hook has to run at every render.
  const pictureOf = useClassPictures([...own, ...students.flatMap(each => each.classes)])
  if (!own.length && !students.length) return <NoData />

  const section = (heading: string, classes: OwnClass[]) => (
    <section key={heading} class="grid gap-3" aria-label={heading}>
      <h2 class="home-heading">{heading}</h2>
      <Tiles
        of={classes.map(each => ({
          icon: pictureOf(each.type, each.classbadgeId),
          lines: [withYear(each.desc, each, classes)],
          onPress() {
            slidePanel.closePanel()
            go(next(each))
          },
        }))}
      />
    </section>
  )
  return (
    <>
      {!!own.length && section(`${_('roleSelectCls_0', 'Groups/Classes of')} ${lists?.empName ?? ''}`, own)}
      {students.map(({ studentName, classes }) =>
        section(`${_('roleSelectCls_3', 'Groups/Classes of Student')} ${studentCalled({ studentName })}`, classes),
      )}
    </>
  )
}
