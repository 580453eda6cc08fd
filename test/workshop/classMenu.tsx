import { state } from '../../client/core/state.ts'
import { Card, Page } from '../../client/kit/Page.tsx'
import Overlaycls from '../../client/shell/Overlaycls.tsx'

/** A page of a class with the button that opens the class's menu. */
export default function ClassMenu() {
  state.rolec = 'GRN-2026-5-A'
  return (
    <>
      <Page title="Class Details" classMenu>
        <Card>About the class</Card>
      </Page>
      <Overlaycls />
    </>
  )
}
