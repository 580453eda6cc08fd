import { HeartPulse } from 'lucide-preact'
import { choose } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { classChoices } from '../../core/school/classChoices.ts'
import { headingOf } from '../../core/school/classInContext.ts'
import { account } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Chooser } from '../../kit/form/Chooser.tsx'
import { Page } from '../../kit/Page.tsx'
import { Arrived, ToChoose } from '../../kit/states.tsx'
import { AddCheckUp, CheckUpList } from './CheckUpList.tsx'

/** The check-ups of any class, for the infirmary. */
export default function infirmTests() {
  const asked = useSubscription('classes1', account.value ?? undefined)
  const classes = classChoices(headingOf, { typeOfClass: 'Main' })
  const isChosen = classes.some(each => each.value === state.class)
  return (
    <Page title={_('MedicalShow_5', 'Medical Test Info')} icon={HeartPulse} actions={isChosen && <AddCheckUp />}>
      <Chooser
        label="Select Class"
        placeholder="Select"
        options={classes}
        value={state.class}
        onValue={id => choose({ class: id })}
      />
      <Arrived of={asked}>
        {isChosen ? <CheckUpList /> : <ToChoose>Choose a class to see its check-ups.</ToChoose>}
      </Arrived>
    </Page>
  )
}
