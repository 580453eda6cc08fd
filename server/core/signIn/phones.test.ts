/*
 * Follows the push ids of several connections of one sample school from sign-in to sign-out. After
 * each step a notice is sent, and the phones named in the letter's header are compared with the
 * sign-ins that should still hold. The steps build on one another: each expects the ids left by
 * the one before.
 */
import { expect, test } from 'vitest'
import { Accounts } from '../../../contract/accounts/kinds.ts'
import { sampleSchool } from '../../testing.ts'
import { notify } from '../outgoing/notify.ts'
import { hashPassword } from './passwords.ts'

const { store, as, sentTo } = sampleSchool()

/** To which phones a push goes now. */
async function phonesOf(person: string) {
  await store.change(() => notify(store, [`user-${person}`], { schoolId: 'GRN', text: 'Due' }))
  const [letter] = sentTo(`user-${person}`)
  // Sorted because a sign-in that is noted again moves to the end of its account's list. Undefined
  // when there is no letter or it names no phones.
  return letter?.header('Phones')?.split(', ').sort()
}

test('pushes go to the phones on which a person is signed in, and to nobody else’s', async () => {
  const password = 'orbilane'
  const hash = await hashPassword(password)
  await store.change(() => store.update(Accounts, 'user-parent', { set: { 'services.password': hash } }))
  const first = await as()
  await first.call('pushId', 'before')
  await first.call('signIn', 'parent', password)
  expect(await phonesOf('parent')).toEqual(['before'])
  const second = await as('parent')
  await second.call('pushId', 'after')
  // The same sign-in under another id: "renewed" takes the place of "before" and is not added to
  // it.
  await first.call('pushId', 'renewed')
  expect(await phonesOf('parent')).toEqual(['after', 'renewed'])

  // Comes back with the first connection's token but names no phone, so the id already noted has
  // to stay.
  const started = await as(undefined, { token: first.token()! })
  await started.call('userschool')
  expect(await phonesOf('parent')).toEqual(['after', 'renewed'])
  await started.call('pushId', 'new since')
  expect(await phonesOf('parent')).toEqual(['after', 'new since'])
  expect(JSON.stringify(started.deliveries)).not.toContain('new since')

  const child = await as('student')
  // One phone belongs to one account at a time, so the parent loses "after" here.
  await child.call('pushId', 'after')
  expect([await phonesOf('parent'), await phonesOf('student')]).toEqual([['new since'], ['after']])

  await second.call('pushId', 'tablet')
  await started.call('changePassword', password, 'another one')
  expect(await phonesOf('parent')).toEqual(['new since'])

  // Signed out where there was no line.
  const token = child.token()!
  await (await as()).call('signOut', token)
  await as('student')
  expect(await phonesOf('student')).toBeUndefined()
})
