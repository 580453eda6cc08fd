import { useSignal } from '@preact/signals'
import { useEffect } from 'preact/hooks'
import { usualDays } from '../../../contract/library/books.ts'
import { state } from '../../core/person/state.ts'
import { question } from '../../core/service/connection.ts'

/** For how many days the school lends and holds a book. Until it has said so, or if it can't, the usual ones. */
export function useLibraryDays() {
  const days = useSignal(usualDays)
  useEffect(() => {
    if (!state.school) return
    question('libgetretdays', state.school).then(
      answer => (days.value = answer),
      error => console.warn('The usual days of the library stay:', error),
    )
  }, [state.school])
  return days.value
}
