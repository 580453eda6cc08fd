import { today } from '../../../contract/days.ts'
import { state } from '../../core/person/state.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'

/** Today's entries. The device at a gate stays on overnight. */
export function useRegister() {
  const day = today()
  return { day, asked: useSubscription('gateRegisterSub', state.school, day) }
}
