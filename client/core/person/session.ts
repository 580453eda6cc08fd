import { computed, signal } from '@preact/signals'
import { canAccessClass, management, may, type Role, servesClass, type Who } from '../../../contract/access.ts'
import { linkTo } from '../navigation/addresses.ts'
import { slidePanel } from '../navigation/slidePanel.ts'
import { keepOnly, School, Users, UsrRole } from '../service/caches.ts'
import { account, hasEnded, leave, question } from '../service/connection.ts'
import { groundLData } from '../service/deviceStore.ts'
import { ServiceError } from '../service/press.ts'
import { Subs } from '../service/subscriptions.ts'
import { forgetEntries } from '../work/entry.ts'
import { ask, questions, toast } from '../work/notices.ts'
import { forgetChoices, ownSchool, personal, schoolIs, state } from './state.ts'

/** Who is signed in, and what that person may do in the school of the current context. */

export const user = computed(() => Users.findOne(account.value ?? undefined))
export const usrRole = computed(() => (account.value ? UsrRole.findOne({ userId: account.value }) : undefined))

/** Role names in the school's scope, and those that hold everywhere; undefined for a visitor. */
export const roles = computed<Role[] | undefined>(() =>
  account.value
    ? (user.value?.roles ?? [])
        .filter(each => !each.scope || each.scope === state.school)
        .filter(each => each.role !== 'super-admin' || !each.scope)
        .map(each => each.role)
    : undefined,
)

export const allowed = (who: Who) => may(roles.value, who)
export const mayOpenClass = (classId: string | undefined) =>
  allowed(management) || canAccessClass(usrRole.value, classId)
/** Whether the pages on which a class is run are open to the person. */
export const mayRunClass = (classId: string | undefined) =>
  !!classId && (allowed(management) || servesClass(usrRole.value, classId))

/** The name that greets the person and signs what the person writes. */
export const displayName = () => {
  const { profile, owner, username, emails } = user.value ?? {}
  return profile?.userName || owner || username || emails?.[0]?.address || ''
}

/** The school that the address names. Visitors and the operator see that one; everybody else sees the own school. */
export const namedSchool = signal<string | undefined>(undefined)
/** Whether the page is one that a school has for everyone: there, everybody sees the school that the address names. */
export const forEveryone = signal(false)

const isOperator = () => !!user.value?.roles?.some(({ role, scope }) => role === 'super-admin' && !scope)
const isAtHome = () => !!ownSchool.value && !isOperator() && !forEveryone.value
schoolIs(() => (isAtHome() ? ownSchool.value : (namedSchool.value ?? ownSchool.value)), isOperator)
const schoolKnown = signal(false)
/** Signed in, and of no school yet. */
export const newcomer = personal(false)

/** Visitors have no use for it. */
const onDevice = () => import('../work/onDevice.ts').catch(console.warn)
/** What the person entered on pages that are gone is here again. */
const entriesHere = signal(false)

/** Whether it is known who is here: nobody, or a person whose roles and school have arrived. */
export const personKnown = computed(
  () => account.value === null || (!!user.value && schoolKnown.value && entriesHere.value),
)

// The role record comes with the sign-in, before anything can be asked; for a newcomer, once a school has said yes.
usrRole.subscribe(role => {
  if (!role || (schoolKnown.peek() && !newcomer.value)) return
  if (newcomer.value) toast.success('You have access now', 'Success')
  ownSchool.value = role.schoolId
  newcomer.value = false
  schoolKnown.value = true
})

/** Asks until it is told: whoever has no role record yet gets no further without. */
async function findSchool(person: string) {
  try {
    const answer = await question('userschool')
    if (account.value !== person) return
    if (answer !== '0') ownSchool.value = answer.schl
    newcomer.value = answer === '0'
    schoolKnown.value = true
  } catch (error) {
    if (account.value !== person) return
    if (error instanceof ServiceError && error.lost) setTimeout(findSchool, 500, person)
    else console.warn('Which school is not known:', error)
  }
}

let signedOut = (_next: string) => {}
/** What follows once somebody is no longer signed in, with the address to go on to. */
export const afterSignOut = (step: typeof signedOut) => {
  signedOut = step
}

let signedIn = account.peek()
let next: string | undefined
account.subscribe(id => {
  if (id === signedIn || id === undefined) return
  const before = signedIn
  const page = linkTo(hasEnded ? '/sign-in' : '/', { school: state.school })
  // Whether the person left, another tab did, or the service no longer knows the sign-in: nothing of it stays.
  if (before || id === null) forget()
  forgetEntries()
  signedIn = id
  if (id) {
    void findSchool(id)
    void onDevice()
      .then(code => code?.bringEntries(id))
      .finally(() => {
        entriesHere.value = true
      })
  } else if (before) {
    if (hasEnded) toast.info('Please sign in again. What you entered waits for you.', 'Your sign-in has ended')
    signedOut(next ?? page)
  }
  next = undefined
})

/** Everything on this device that belongs to the person who was signed in. */
function forget() {
  schoolKnown.value = false
  entriesHere.value = false
  ownSchool.value = undefined
  Subs.clear()
  keepOnly()
  forgetChoices()
  void groundLData.clear()
  slidePanel.closePanel()
  for (const question of questions.peek()) question.answer(undefined)
}

const unsaved = {
  title: 'Sign out?',
  text: 'What you entered isn’t all saved yet, here or in another tab. It goes with the sign-out.',
  confirm: 'Discard and sign out',
  cancel: 'Stay',
  danger: true,
}

/** The one way out. Resolves to whether the person took it. */
export async function signOut() {
  const person = account.peek()
  const device = person && (await onDevice())
  if (device && (await device.hasEntries(person)) && !(await ask(unsaved))) return false
  if (device) void device.dropEntries(person)
  leave()
  return true
}

/** The same, and stays at the address. */
export async function signOutHere() {
  next = location.pathname + location.search
  const left = await signOut()
  if (!left) next = undefined
  return left
}

/** Whether the person is signed in to another school than this. The operator is at home in all. */
export const isStrangerTo = (code: string) => !!usrRole.value && usrRole.value.schoolId !== code && !allowed([])

/** The school record of the current context. */
export const school = () => School.findOne(state.school)
