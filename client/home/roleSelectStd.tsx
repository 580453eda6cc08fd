import { linkTo } from '../core/navigation/addresses.ts'
import { go } from '../core/navigation/router.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { aboutStudent, actingFor } from '../core/person/context.ts'
import { usrRole } from '../core/person/session.ts'
import { setState } from '../core/person/state.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { Tiles } from '../kit/Tiles.tsx'

export default function RoleSelectStd() {
  const role = usrRole.value
  const students = role?.alist?.addInfo?.stdlist
  if (!students?.length) return null
  return (
    <Page title={_('roleSelectStd_0', 'Select a Student')}>
      <Tiles
        of={students.map(({ id, studentName, picture }) => ({
          icon: picture || '/std.png',
          lines: [studentName],
          onPress() {
            setState(aboutStudent(id, actingFor(role)))
            slidePanel.closePanel()
            go(linkTo('/stdHome/:id', id))
          },
        }))}
      />
    </Page>
  )
}
