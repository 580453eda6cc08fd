import { PencilLine } from 'lucide-preact'
import { Page } from '../kit/Page.tsx'
import { GroupChoice } from './GroupChoice.tsx'

export default function RoleSelectClsMsgWrite() {
  return (
    <Page title="Write Message" icon={PencilLine}>
      <p>First Select a group or class to Write a Message</p>
      <GroupChoice buses next={() => '/createmsgclsFrmHome'} />
    </Page>
  )
}
