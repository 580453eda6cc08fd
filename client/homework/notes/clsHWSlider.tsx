import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { Page } from '../../kit/Page.tsx'
import { MsgFormNotifyOth } from '../../messages/index.ts'

export default function ClsHWSlider() {
  return (
    <Page title="Write HomeWork" about={formatcls(state.class)}>
      <MsgFormNotifyOth msgType="HomeWork" />
    </Page>
  )
}
