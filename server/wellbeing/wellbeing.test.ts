/*
 * Tests gdfUpdate against a real store in a temporary folder. The tests share that store: the
 * first one puts the parent and the role there, and the later ones build on them.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { dayAt } from '../../contract/days.ts'
import type { MethodArguments } from '../../contract/index.ts'
import { contextOf } from '../core/access.ts'
import { Store } from '../core/store.ts'
import { methods } from './wellbeing.ts'

const folder = mkdtempSync(join(tmpdir(), 'orbilane-'))
const store = new Store(folder)
// The store is closed before its folder is removed, so that nothing is still being written there.
afterAll(async () => {
  await store.close()
  rmSync(folder, { recursive: true })
})

const today = dayAt(new Date())
const stdlist = [{ id: 'GRN-1', studentName: 'Diya' }]

/**
 * The given answers are spread last, so a test may replace the whole of sparm as well as add a
 * mood.
 */
const checkIn = (answers: object) =>
  store.change(() =>
    methods.gdfUpdate!.run(contextOf(store, { userId: 'parent' } as never), {
      sparm: { student1: true, studentId1: 'GRN-1', gdfDt: today, gdfFlgType: 'Pre' },
      ...answers,
    } as MethodArguments<'gdfUpdate'>[0]),
  )

test('a wish for help stays one request, which opens again when it was closed', async () => {
  await store.change(() => {
    store.put('Users', { _id: 'parent', createdAt: new Date() })
    store.put('UsrRole', { userId: 'parent', schoolId: 'GRN', oDate: new Date(), alist: { addInfo: { stdlist } } })
  })
  await checkIn({ happy1: 'Sad', happyChk1Help: 'Yes1' })
  // Same child, day, half and user as before, so the record is replaced and one check-in remains.
  // The request gathers both kinds of help.
  await checkIn({ happy1: 'Sad', happyChk1Help: 'Yes2' })
  const [request, ...others] = store.find('HappyHelp')
  expect(others).toEqual([])
  expect(request).toMatchObject({ name: 'Diya', internalHelp: true, externalHelp: true, reqDts: [today] })
  expect(store.find('HappyRegister')).toHaveLength(1)

  await store.change(() => store.update('HappyHelp', request!._id, { set: { status: 'Closed' } }))
  // No help is asked for here, so the closed request must stay as it is.
  await checkIn({ happy1: 'Happy' })
  expect(store.find('HappyHelp')[0]?.status).toBe('Closed')
  // Opening again starts the kinds of help afresh: the external help wished for before the closing
  // is gone.
  await checkIn({ happy1: 'Sad', happyChk1Help: 'Yes1' })
  expect(store.find('HappyHelp')[0]).toMatchObject({ internalHelp: true, externalHelp: false, status: undefined })
})

// Each row fails at another step: a child not in the role's list, a day that is not today, no
// person asked for, and a mood that the record check rejects.
test.each([
  ['another’s child', { sparm: { student1: true, studentId1: 'GRN-2', gdfDt: today, gdfFlgType: 'Pre' } }],
  ['another day', { sparm: { student1: true, studentId1: 'GRN-1', gdfDt: '2020-01-01', gdfFlgType: 'Pre' } }],
  ['nobody', { sparm: { gdfDt: today, gdfFlgType: 'Pre' } }],
  ['no mood that there is', { happy1: 'Furious' }],
])('a check-in for %s is refused', async (_, answers) => {
  await expect(checkIn(answers)).rejects.toThrow()
})
