/*
 * Offers one button that opens the meeting history of the employee in state.employee. The panel's
 * title needs the name and number from the cached Teacher record, so Missing takes the button's
 * place until that record is there.
 */
import { Handshake } from 'lucide-preact'
import { withId } from '../../../contract/words.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { Teacher } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Button } from '../../kit/Button.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'

/** An employee's way to the notes of the own meetings. */
export default function OneMainStaffTile() {
  const asked = useSubscription('teacherSingle', state.employee)
  const employee = Teacher.findOne(state.employee)
  const view = () => {
    // The assertion holds because the button that calls view is rendered only when employee
    // exists.
    const { _id: id, teacherID, teacherName } = employee!
    slidePanel.showPanel('oneMainStaffView', { id, name: withId(teacherName, teacherID, 'Id:') })
  }
  return (
    <Page title="Meetings Info" icon={Handshake}>
      <Card>{employee ? <Button onClick={view}>View Meeting Notes</Button> : <Missing of={asked} rows={1} />}</Card>
    </Page>
  )
}
