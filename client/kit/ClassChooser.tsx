import { choose } from '../core/navigation/router.ts'
import { state } from '../core/person/state.ts'
import { classChoices } from '../core/school/classChoices.ts'
import { headingOf } from '../core/school/classInContext.ts'
import { account } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { Chooser } from './form/Chooser.tsx'

/** For offices that work on one class after the other: the choice, and the id of the chosen one. */
export function useClassChooser() {
  const asked = useSubscription('classes1', account.value ?? undefined)
  const classes = classChoices(headingOf, { typeOfClass: 'Main' })
  const chosen = classes.find(each => each.value === state.class)?.value
  const chooser = (
    <Chooser
      label="Select Class"
      placeholder="Select"
      options={classes}
      value={state.class}
      onValue={id => choose({ class: id })}
    />
  )
  return { asked, chooser, chosen }
}
