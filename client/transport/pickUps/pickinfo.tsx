/*
 * Shows the form for a new person who may collect the student in context, sends it with pickR1 and
 * then closes the panel. The school and the student come from the state, not from the form's
 * fields.
 */
import { PickR } from '../../../contract/transport/pickUps.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'

/** Registers somebody who may collect the student in context. */
export default function Pickinfo() {
  // Kept apart from the dates, which the stamp makes anew whenever it is called.
  const whose = { schoolId: state.school, studentId: state.student }
  return (
    <Page title={_('pickinfo_0', 'Pick up Person Information')}>
      <Card>
        <RecordForm
          schema={PickR}
          about={[state.student]}
          stamp={() => ({ ...whose, creationDate: new Date(), oDate: new Date() })}
          save={person => call('pickR1', person)}
          after={() => slidePanel.closePanel()}
          submit={_('pickinfo_1', 'Save')}
          done={['success', 'Pick up info Posted']}
        />
      </Card>
    </Page>
  )
}
