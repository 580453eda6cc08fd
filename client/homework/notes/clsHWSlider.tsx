import { formatcls } from '../../core/helpers.ts'
import { state } from '../../core/state.ts'
import { Page } from '../../kit/Page.tsx'
import { MsgFormNotifyOth } from '../../messages/index.ts'

export default function ClsHWSlider() {
  return (
    <Page title="Write HomeWork" about={formatcls(state.class)}>
      <MsgFormNotifyOth />
    </Page>
  )
}
