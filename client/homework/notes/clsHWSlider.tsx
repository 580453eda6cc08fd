/*
 * Writes a note with the msgType that the HW stream lists.
 */
import { MsgFormNotifyOth } from '../../messages/index.ts'

export default function ClsHWSlider() {
  return <MsgFormNotifyOth title="Write HomeWork" msgType="HomeWork" />
}
