import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { MsgFormNotifyOth } from '../../messages/index.ts'

export default function ClsCWSlider() {
  return (
    <Page title={_('clsCW_1', 'Today in Class')} about={formatcls(state.class)}>
      <MsgFormNotifyOth msgType="TodayInClass" />
    </Page>
  )
}
