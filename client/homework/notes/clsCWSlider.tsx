/*
 * Writes a note with the msgType that the CW stream lists.
 */
import { _ } from '../../core/texts/index.ts'
import { MsgFormNotifyOth } from '../../messages/index.ts'

export default function ClsCWSlider() {
  return <MsgFormNotifyOth title={_('clsCW_1', 'Today in Class')} msgType="TodayInClass" />
}
