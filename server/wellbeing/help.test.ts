import { expect, test } from 'vitest'
import { today } from '../../contract/days.ts'
import { HelpActions, HelpNotes, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { keepCheckIn } from './checkIns.ts'

const { store, as } = sampleSchool()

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
  await expect(principal.update(HelpNotes, 'note', { set: { notes: 'No.' } })).rejects.toThrow()
  await expect(principal.remove(HelpNotes, 'note')).rejects.toThrow()
  await principal.update(HelpRequests, id, { set: { status: 'Closed' } })
  await counsellor.update(HelpNotes, 'note', { set: { notes: 'We talked twice.' } })
  expect(store.need(HelpRequests, id).status).toBe('Closed')
  await counsellor.insert(HelpActions, { ...about, notes: 'It was closed by mistake.', status: 'Open' })
  expect(store.need(HelpRequests, id).status).toBe('InProgress')
})

test('a note on the wrong person, deleted, leaves the wish waiting as before', async () => {
  const counsellor = await as('counsellor')
  const { id, about } = openRequest()
  const status = () => store.need(HelpRequests, id).status
  const earlier = { ...about, _id: 'earlier', type: 'Notes', notes: 'A wish of last year' } as const
  await store.change(() => store.withoutRules.put(HelpNotes, { ...earlier, modiDate: new Date('2025-01-07') }))
  for (const _id of ['slip', 'meant']) await counsellor.insert(HelpNotes, { ...about, _id, notes: 'We talked.' })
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
  await store.change(() => keepCheckIn(store, asked, person, { mood: 'Sad', help: 'Yes1' }))
  await counsellor.remove(HelpNotes, 'meant')
  expect(status()).toBeUndefined()
})

test('a colleague closes an action, but does not reword it, and an old one takes no new wish up', async () => {
  const principal = await as('principal')
  const { _id, recId, recType } = store.first(HelpActions, { status: 'Open' })!
  const request = store.first(HelpRequests, { recId, recType })!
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
