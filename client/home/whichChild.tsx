import { address, choose } from '../core/navigation/router.ts'
import { lackingAt } from '../core/navigation/subject.ts'
import { ownLists } from '../core/person/own.ts'
import { Page } from '../kit/Page.tsx'
import { Tiles } from '../kit/Tiles.tsx'

/** In place of a page that is there for each of several children, until one of them is chosen. */
export default function WhichChild() {
  const among = lackingAt(address.value)?.among ?? []
  const children = ownLists()?.stdlist?.filter(({ id }) => among.includes(id)) ?? []
  return (
    <Page title="For which of your children?">
      <Tiles
        of={children.map(({ id, studentName, picture }) => ({
          icon: picture || '/std.png',
          lines: [studentName],
          onPress: () => choose({ student: id }),
        }))}
      />
    </Page>
  )
}
