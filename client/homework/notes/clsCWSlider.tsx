import { formatcls } from '../../core/helpers.ts'
import { state } from '../../core/state.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { MsgFormNotifyOth } from '../../messages/index.ts'

export default function ClsCWSlider() {
  return (
    <Page title={_('clsCW_1', 'Today in Class')} about={formatcls(state.class)}>
      <MsgFormNotifyOth />
    </Page>
  )
}
