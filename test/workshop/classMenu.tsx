import { ownLists } from '../../client/core/person/own.ts'
import { setSubject } from '../../client/core/person/state.ts'
import { Card, Page } from '../../client/kit/Page.tsx'
import Overlaycls from '../../client/shell/Overlaycls.tsx'

/** A page of a class with the button that opens the class's menu. */
export default function ClassMenu() {
  const fiveA = ownLists()?.classtlistKey?.find(id => id.endsWith('-5-A'))
  setSubject({ class: fiveA })
  return (
    <>
      <Page title="Class Details" classMenu>
        <Card>About the class</Card>
      </Page>
      <Overlaycls />
    </>
  )
}
