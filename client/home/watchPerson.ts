import { effect } from '@preact/signals'
import { isOwnStudent } from '../../contract/access.ts'
import { usrRole } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { Subs } from '../core/service/subscriptions.ts'
import { lastChild } from './people.ts'

/** Asks early for what every page waits for, and notes whose pages were open last. */
export function watchPerson() {
  effect(() => {
    if (isOwnStudent(usrRole.value, state.student)) lastChild.value = state.student
  })
  // Every page waits for the school: it is asked for while the page's code is still on its way.
  effect(() => {
    if (usrRole.value) Subs.subscribe('sklweb', usrRole.value.schoolId)
  })
}
