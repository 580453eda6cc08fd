/*
 * Offers the person's students as tiles and opens the home of the one pressed.
 */
import { linkTo } from '../core/navigation/addresses.ts'
import { go } from '../core/navigation/router.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { ownLists } from '../core/person/own.ts'
import { _ } from '../core/texts/index.ts'
import { Page } from '../kit/Page.tsx'
import { Tiles } from '../kit/Tiles.tsx'

export default function RoleSelectStd() {
  const students = ownLists()?.stdlist
  // Covers lists that are missing as well as empty ones.
  if (!students?.length) return null
  return (
    <Page title={_('roleSelectStd_0', 'Select a Student')}>
      <Tiles
        of={students.map(({ id, studentName, picture }) => ({
          icon: picture || '/std.png',
          lines: [studentName],
          onPress() {
            // The choice stands in a slide panel, which would otherwise stay open over the
            // student's home.
            slidePanel.closePanel()
            go(linkTo('/stdHome/:id', id))
          },
        }))}
      />
    </Page>
  )
}
