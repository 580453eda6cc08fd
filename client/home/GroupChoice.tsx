import type { RoleClass } from '../../contract/records/user.ts'
import { type Acting, actingFor, inClass } from '../core/context.ts'
import { clsType } from '../core/helpers.ts'
import { go } from '../core/router.ts'
import { usrRole } from '../core/session.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { setState } from '../core/state.ts'
import { _ } from '../core/texts/index.ts'
import { NoData } from '../kit/states.tsx'
import { Tiles } from '../kit/Tiles.tsx'
import { studentsOf, withoutBuses } from './people.ts'

/** The classes and groups in which a person can act. The pressed one is what the next screen is about. */
export function GroupChoice({ buses, next }: { buses?: boolean; next: (classId: string) => string }) {
  const role = usrRole.value
  const lists = role?.alist?.addInfo
  const offered = <T extends RoleClass>(classes: T[] = []) => (buses ? classes : withoutBuses(classes))
  const tiles = (classes: RoleClass[], acting: Acting) => (
    <Tiles
      of={classes.map(each => ({
        icon: clsType(each.type),
        lines: [each.desc],
        onPress() {
          setState(inClass(each, acting))
          slidePanel.closePanel()
          go(next(each.id))
        },
      }))}
    />
  )
  const students = studentsOf(lists)
    .map(each => ({ ...each, classes: offered(each.classes) }))
    .filter(each => each.classes.length)
  const own = lists?.classtlist ?? []
  if (!own.length && !students.length) return <NoData />
  return (
    <>
      {!!own.length && (
        <section class="grid gap-3">
          <h2 class="home-heading">
            {_('roleSelectCls_0')} {lists?.empName}
          </h2>
          {tiles(offered(own), 'Teacher')}
        </section>
      )}
      {students.map(({ id, studentName, classes }) => (
        <section key={id} class="grid gap-3">
          <h2 class="home-heading">
            {_('roleSelectCls_3')} {studentName}
          </h2>
          {tiles(classes, actingFor(role))}
        </section>
      ))}
    </>
  )
}
