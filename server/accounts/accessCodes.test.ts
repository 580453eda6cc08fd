/*
 * Plays the ways by which an account comes to a role against a sample school: a code sent by mail,
 * the word of an office, and an employee who joins before she has a class. Calls go through
 * signed-in people, and the results are read from the stored roles. Both tests share one store, so
 * what the first changes is still there in the second.
 */
import { expect, test } from 'vitest'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { familiesIn, request } from './testing.ts'

const school = sampleSchool()
const { store, as, sentTo, classNamed } = school
const { roleOf, join } = familiesIn(school)

test('a family’s account goes on at the children’s next school once they have all left the first', async () => {
  const [office, newcomer] = [await as('principal'), 'moving@home.example']
  // The first pass makes the newcomer’s address the one contact of GRN-S1030, the second copies
  // that record as MINI-M1. So both schools know the same address.
  for (const id of ['GRN-S1030', 'MINI-M1'])
    await store.change(() => {
      const { _id, ...any } = store.need(Students, 'GRN-S1030' as never)
      const [schoolID, studentID] = id.split('-') as [string, string]
      const contact = [{ _id: 'mother', name: 'Mother', mailID: newcomer }]
      store.withoutRules.put(Students, { ...any, _id: id, schoolID, studentID, contact })
    })
  const mother = await join('moving', newcomer)
  const ask = () =>
    mother.call('accessOne', {
      ...request,
      schoolID: 'MINI',
      optionType: 'opt2',
      accessType: 'opt1',
      emailCheck: newcomer,
    })
  // The mail is read when this is called, so `ask` has to come first. The pattern leaves out the
  // full stop: “code is ab12cd34.” gives ab12cd34.
  const redeem = () =>
    mother.call('accessOne', {
      ...request,
      schoolID: 'MINI',
      optionType: 'opt1',
      accessCode: sentTo(newcomer)[0]!.body.match(/code is (\S+)\./)![1]!,
    })
  await ask()
  // The code fits, but `isFree` still finds a child who has not left GRN. The refusal comes before
  // `services.access` is unset, so the same code can be used again below.
  await expect(redeem()).rejects.toThrow('in use as somebody else')
  await office.call('exitStd', { idSelected: 'GRN-S1030', lastDate: dateOf(addDays(today(), -1)) } as never)
  await redeem()
  // Arrays are compared in full: S1030 must not come along from the former school.
  expect(roleOf('moving')).toMatchObject({ schoolId: 'MINI', parentOf: ['M1'] })

  // The same at the word of that office, which has to be asked.
  const [next, other] = [await as('mini'), await as('parent2')]
  const role = { userId: 'user-parent2', schoolId: 'MINI', oDate: new Date(), parent: true, parentOf: ['M1'] }
  await expect(next.call('users.roleUpdate', role)).rejects.toThrow('another school')
  await office.call('exitStd', { idSelected: 'GRN-S1005', lastDate: dateOf(addDays(today(), -1)) } as never)
  // The account is free by now, so the reason for the refusal changes: it has not yet asked this
  // school.
  await expect(next.call('users.roleUpdate', role)).rejects.toThrow('not authorised')
  const words = {
    preqStudentName: 'Zoya',
    preqStudentClass: '5',
    preqStudentParent: 'Salma',
    preqStudentContact: '555',
  }
  await other.call('accessOne', { ...request, schoolID: 'MINI', optionType: 'opt3', pchk: true, ...words })
  await next.call('users.roleUpdate', role)
  expect(roleOf('parent2')).toMatchObject({ schoolId: 'MINI', parentOf: ['M1'] })
})

test('an employee who signs up before having a class is a teacher for as long as the lists say so', async () => {
  const [_id, mailID] = ['GRN-N1', 'new@school.example']
  const office = await as('principal')
  const groupsName = [classNamed('5')._id]
  const doj = dateOf(today())
  await office.call('insTeacher', {
    schoolID: 'GRN',
    teacherID: 'N1',
    empID: 'N1',
    teacherName: 'New',
    status: true,
    doj,
  })
  await office.update('Teacher', _id, { set: { mailID } })
  const early = await join('early', mailID)
  expect(roleOf('early')).toMatchObject({ employee: true })
  expect(roleOf('early')!.teacher).toBeFalsy()
  await office.call('empAddGroup', { idSelected: _id, groupsName, classTeacher: 'Teacher' })
  // Nobody has set this flag by hand. It follows the class list because `rebuildRoleList` asks
  // `teaches` for a role that is `asListed`, and “Teacher” is one of the titles that count there.
  expect(roleOf('early')!.teacher).toBe(true)
  expect(early.holds('Users')[0]!.roles).toContainEqual({ role: 'teacher', scope: 'GRN' })
})
