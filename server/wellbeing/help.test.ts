/*
 * Follows a wish for help from the check-in to the request that helpers take up, close or put
 * back, and checks who hears of it. Notes, actions and check-ins go through signed-in persons, so
 * that rights and follow-ups take part, while `store` prepares state and reads the outcome. The
 * tests share one sample school, so they look for a request still waiting or clear a child's
 * records first.
 */
import { expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { today } from '../../contract/days.ts'
import { CheckIns, HelpActions, HelpNotes, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { counsellors } from '../../contract/wellbeing/roles.ts'
import { assignRoles } from '../accounts/roleLists.ts'
import { rolesIn } from '../core/outgoing/notify.ts'
import { sampleSchool } from '../testing.ts'
import { keepCheckIn } from './checkIns.ts'

const { store, as, student, classNamed, sentTo } = sampleSchool()

/**
 * Without a status, a request waits for somebody to take it up. The school must still hold one, or
 * the destructuring throws. `about` carries what a note or action needs to name its person.
 */
function openRequest() {
  const { _id, schoolId, recId, recType, name } = store.find(HelpRequests).find(each => !each.status)!
  return { id: _id, about: { schoolId, recId, recType, name } }
}

test('a note takes a request up, and stays its writer’s', async () => {
  const [counsellor, principal] = [await as('counsellor'), await as('principal')]
  const { id, about } = openRequest()
  await counsellor.insert(HelpNotes, { _id: 'note', ...about, notes: 'We talked.' })
  expect(store.need(HelpRequests, id).status).toBe('InProgress')
  expect(store.need(HelpNotes, 'note')).toMatchObject({ creationBy: 'Usha Pillai', creationUId: 'user-counsellor' })
  // The principal may read the note and close the request, but changing or removing a note also
  // takes `isOwn`.
  await expect(principal.update(HelpNotes, 'note', { set: { notes: 'No.' } })).rejects.toThrow()
  await expect(principal.remove(HelpNotes, 'note')).rejects.toThrow()
  await principal.update(HelpRequests, id, { set: { status: 'Closed' } })
  // An edit reaches `takeUp` with the entry as it was before, so only `lastUpdDt` moves and the
  // closed request stays closed.
  await counsellor.update(HelpNotes, 'note', { set: { notes: 'We talked twice.' } })
  expect(store.need(HelpRequests, id).status).toBe('Closed')
  // Only a new entry whose own status is Open brings a closed request back; another note would
  // not.
  await counsellor.insert(HelpActions, { ...about, notes: 'It was closed by mistake.', status: 'Open' })
  expect(store.need(HelpRequests, id).status).toBe('InProgress')
})

test('a note on the wrong person, deleted, leaves the wish waiting as before', async () => {
  const counsellor = await as('counsellor')
  const { id, about } = openRequest()
  const status = () => store.need(HelpRequests, id).status
  const earlier = { ...about, _id: 'earlier', type: 'Notes', notes: 'A wish of last year' } as const
  // Put in past the rules, so that it takes nothing up. It is given no `creationDate`, by which
  // `putBack` looks for entries since `takenUpDt`, so it must not hold the request in progress
  // later.
  await store.change(() => store.withoutRules.put(HelpNotes, { ...earlier, modiDate: new Date('2025-01-07') }))
  for (const _id of ['slip', 'meant']) await counsellor.insert(HelpNotes, { ...about, _id, notes: 'We talked.' })
  // The first note set `takenUpDt` and the second came after it, so one entry is still left to
  // keep the request in progress.
  await counsellor.remove(HelpNotes, 'slip')
  expect(status()).toBe('InProgress')
  const asked = {
    schoolId: 'GRN',
    userId: 'user-parent',
    regDate: today(),
    half: 'Pre',
    creationDate: new Date(),
  } as const
  const { recId, recType, name } = about
  const person = { recId, recType, name, classes: [], classDetail: [] }
  // Asking again while the request is in hand keeps its status and `takenUpDt`, which `putBack`
  // needs when the last note goes.
  await store.change(() => keepCheckIn(store, asked, person, { mood: 'Sad', help: 'Yes1' }))
  await counsellor.remove(HelpNotes, 'meant')
  expect(status()).toBeUndefined()
})

test('a colleague closes an action, but does not reword it, and an old one takes no new wish up', async () => {
  const principal = await as('principal')
  const { _id, recId, recType } = store.first(HelpActions, { status: 'Open' })!
  const request = store.first(HelpRequests, { recId, recType })!
  // The wish waits again although an action about the person exists, so an edit that wrongly took
  // it up would show.
  await store.change(() => store.update(HelpRequests, request._id, { unset: ['status', 'takenUpDt'] }))
  await expect(principal.update(HelpActions, _id, { set: { notes: 'Other' } })).rejects.toThrow()
  await principal.update(HelpActions, _id, { set: { status: 'Closed', statusComment: 'Done' } })
  expect(store.need(HelpActions, _id)).toMatchObject({ status: 'Closed', modiUId: 'user-principal' })
  expect(store.need(HelpRequests, request._id).status).toBeUndefined()
})

test.each(['teacher', 'nurse', 'parent'])('a %s learns nothing of who needs help', async username => {
  const person = await as(username)
  const { about } = openRequest()
  expect([person.subscribe('gdfhappyhelp'), person.subscribe('gdfhappyhelpOne', about)]).toEqual([false, false])
  await expect(person.call('getgdfDataOne', 'GRN', about)).rejects.toThrow()
  await expect(person.insert(HelpNotes, { ...about, notes: 'Hello' })).rejects.toThrow()
})

test.each(['teacher', 'counsellor', 'principal'])(
  'what a child says of home reaches no parent of it who is the %s, and its wish for help somebody else',
  async username => {
    const child = student('Ishaan Krishnan')
    const subject = { recId: child._id, recType: 'Student', name: child.studentName! } as const
    const said = { happy1: 'Scared', happyChkR1: 'Family', happyChkMsg1: 'Mummy hits me', happyChk1Help: 'Yes1' }
    const sparm = { student1: true, studentId1: child._id, gdfDt: today(), gdfFlgType: 'Pre' } as const
    const checkIn = async () =>
      (await as('parent')).call('gdfUpdate', {
        ...said,
        sparm,
        schoolID: 'GRN',
        creationDate: new Date(),
        regDate: today(),
      })
    const role = store.first(RoleRecords, { userId: `user-${username}` })!
    const isFamily = (parent: boolean) =>
      store.change(() => assignRoles(store, { ...role, parent, parentOf: parent ? [child.studentID!] : [] }))
    // Otherwise the second check-in would repeat a known wish for the same day and half:
    // `keepCheckIn` would answer false and nobody would be told.
    const forget = () =>
      store.change(() => {
        for (const { _id } of store.find(HelpRequests, { recId: child._id })) store.remove(HelpRequests, _id)
        for (const { _id } of store.find(CheckIns, { feedbackForId: child._id })) store.remove(CheckIns, _id)
      })
    const told = (who: string) => sentTo(`user-${who}`).filter(each => each.body.includes('has asked for help')).length

    // Answers whether the child's story came through any of the calls, and whether a request about
    // the child is held. A refused call counts as undefined, since a teacher may read the class
    // but not the school.
    const heard = async () => {
      const person = await as(username)
      const of = { schoolId: 'GRN', dt: new Date() }
      const moods = { aa5: false, aa6: false, aa7: false, aa8: false, aa9: false, aaa: false, aab: false, aac: true }
      const days = { aa1: today(), aa2: today(), aa3: true, aa4: false }
      person.subscribe('gdfhappyhelp')
      const answers = await Promise.all(
        [
          person.call('gdfClassData2', { ...of, classId: classNamed('5')._id }),
          person.call('gdfSchoolData2', of),
          person.call('getgdfExcel', 'GRN', { ...days, ...moods }),
          person.call('getgdfDataOne', 'GRN', subject),
        ].map(answer => answer.catch(() => undefined)),
      )
      const requests = person.holds(HelpRequests).filter(each => each.recId === child._id)
      return [JSON.stringify(answers).includes(said.happyChkMsg1), requests.length > 0]
    }

    const others = ['counsellor', 'principal'].filter(who => who !== username)
    await forget()
    await checkIn()
    expect(await heard()).toEqual([true, username !== 'teacher'])
    await forget()
    await isFamily(true)
    const before = [username, ...others].map(told)
    await checkIn()
    // Position 0 is the relative, who gains no notice; position 1 gains one. For the teacher that
    // is the counsellor, and the principal at position 2 hears nothing. For the counsellor, left
    // out as family, it is the principal.
    expect([username, ...others].map(told)).toEqual(before.map((count, at) => count + (at === 1 ? 1 : 0)))
    expect(await heard()).toEqual([false, false])
    const { _id } = store.first(HelpRequests, { recId: child._id })!
    await expect((await as(username)).update(HelpRequests, _id, { set: { status: 'Closed' } })).rejects.toThrow()
    // The principal's row expects the counsellor to be told, which can't happen while the
    // counsellor is still family.
    await isFamily(false)
  },
)

test('the page says who has answered for a child', async () => {
  const child = { recId: student('Ishaan Krishnan')._id, recType: 'Student', name: '' } as const
  const history = await (await as('counsellor')).call('getgdfDataOne', 'GRN', child)
  // The newest answer comes first. One about a student counts as a parent's unless the role of the
  // account is a student's.
  expect(history[0]).toMatchObject({ by: 'Parent' })
})

test('where only the own family could read a child’s wish for help, whoever asks hears that at once', async () => {
  const child = student('Ishaan Krishnan')
  const everybody = rolesIn(store, 'GRN', counsellors)
  // Once all who may help are family, `tellOfWish` finds nobody to tell and answers false, so
  // `gdfUpdate` writes to the asker instead.
  await store.change(() => {
    for (const role of everybody) assignRoles(store, { ...role, parent: true, parentOf: [child.studentID!] })
  })
  // The checks above used the other half of the day, so here the wish counts as new.
  const sparm = { student1: true, studentId1: child._id, gdfDt: today(), gdfFlgType: 'Post' } as const
  const said = { happy1: 'Sad', happyChkR1: 'Family', happyChk1Help: 'Yes1' } as const
  const sent = { ...said, sparm, schoolID: 'GRN', creationDate: new Date(), regDate: today() }
  await (await as('parent')).call('gdfUpdate', sent)
  expect(sentTo('user-parent').at(-1)?.body).toContain('speak to somebody whom you trust')
})
