import { useSignal } from '@preact/signals'
import { useEffect } from 'preact/hooks'
import { today } from '../../../contract/days.ts'
import { state } from '../../core/person/state.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'

/** Today's entries. The device at a gate stays on overnight, so the day follows the clock. */
export function useRegister() {
  const day = useSignal(today())
  useEffect(() => {
    const watch = setInterval(() => (day.value = today()), 1000)
    return () => clearInterval(watch)
  }, [])
  return { day: day.value, asked: useSubscription('gateRegisterSub', state.school, day.value) }
}
